#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

#include <memory>

class TArticle;

// How the article of a delivered line is found, and which
// ones can't be received. An ID of -1 stands for no article.

// With a supplier, his codes come first, and a short number can only be one of them.
int FindArticleForDelivery(const QString& Text, std::optional<int> ByCodeOfSupplier);

int ChooseArticleForDelivery(const QString& Search, TDeliveryKind Kind);
int ChooseArticleBySupplierCode(int SupplierID, TDeliveryKind Kind);

// Asks whether an unknown barcode shall be given to an article, and to which.
int OfferToAssignBarcode(const QString& Text, bool NZOKOnly);

// Raises the reason when the article can't be received.
std::unique_ptr<TArticle> LoadArticleForDelivery(int ID, TDeliveryKind Kind);
