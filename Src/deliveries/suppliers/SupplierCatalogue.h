#pragma once

#include <QDateTime>

// What suppliers offer: the catalogues of their ordering services, and the chain's list with its promotions.
// What writes is a unit of work of its own, or joins the caller's.

QDateTime GetWSOrderLastNomUpdateDate(int SupplierID); // invalid when it was never fetched
void SetWSOrderLastNomUpdateDate(int SupplierID, const QDateTime& Moment);
bool IsSupplierNomenclatureUpdateDue(int SupplierID); // of one with an ordering service

// The catalogue that his service has sent becomes the supplier's price list.
void CopySupplierArticlesToPriceList(int SupplierID);

// For the hint of an order window; empty for an article without promotions. Type 2 asks for the fund's.
QString FormatChainArticlePromotions(int ChainArticleID, int DeliveryType);
