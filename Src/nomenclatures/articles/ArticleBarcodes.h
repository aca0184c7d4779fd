#pragma once

#include "Platform/values/ProductCode.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <optional>

// An article has two main barcodes and any number of additional ones. No two articles share one.

constexpr int BarcodeLength = 20; // what is stored; longer codes are cut

// What is stored and searched for a scanned or typed text.
QString ReadBarcode(const QString& Text);

// The code itself, and how longer and shorter ones write it: a pack says 03801234567891 where its box has
// 3801234567891.
QStringList BarcodeForms(const QString& Barcode);

int FindArticleIDByBarcode(const QString& Barcode); // by any of them; -1 when there is none
int FindArticleIDByAdditionalBarcode(const QString& Barcode);

// Which article uses the barcode and how, in words for the user; empty when nobody does, but for one article
// that may.
QString DescribeBarcodeUse(const QString& Barcode, int ExceptArticleID = -1);

bool IsMaimedBarcode(const QString& Barcode); // as long as a maker's, but without his check digit
bool ConfirmBarcode(const QString& Barcode);  // asks the user about a maimed one

// What the pharmacy's own label of a lot says: its mark, "$", and the lot's ID.
struct TLotBarcode {
    int DeliveryItemID;
    TDeliveryKind Kind;
    int ArticleID;
};
QString MakeDeliveryItemBarcode(int LotID); // raises where the pharmacy's sign for lots would name articles
std::optional<TLotBarcode> ParseDeliveryItemBarcode(const QString& Text);

void AddAdditionalBarcode(const QString& Barcode, int ArticleID);
void DeleteAdditionalBarcode(const QString& Barcode, int ArticleID);
