#pragma once

#include "Platform/values/ProductCode.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <optional>

// An article has two main barcodes and any number of additional ones. No two articles share one.

constexpr int BarcodeLength = 20; // longer codes are cut when they are stored

// The barcode in a scanned or typed text, as it is stored and searched for.
QString ReadBarcode(const QString& Text);

// The code, with its longer and shorter forms: the pack may say 03801234567891, and its box 3801234567891.
QStringList BarcodeForms(const QString& Barcode);

int FindArticleIDByBarcode(const QString& Barcode); // main and additional ones; -1 when unknown
int FindArticleIDByAdditionalBarcode(const QString& Barcode);

// Which article uses the barcode and how, in words for the
// user. Empty when none does, apart from ExceptArticleID.
QString DescribeBarcodeUse(const QString& Barcode, int ExceptArticleID = -1);

bool IsMaimedBarcode(const QString& Barcode); // as long as a maker's, with a wrong check digit
bool ConfirmBarcode(const QString& Barcode);  // asks the user about a maimed one

// What the pharmacy's own label of a lot holds: the pharmacy's sign, "$", and the lot's ID.
struct TLotBarcode {
    int DeliveryItemID;
    TDeliveryKind Kind;
    int ArticleID;
};
// Raises when the pharmacy's sign could be read as an article's code.
QString MakeDeliveryItemBarcode(int LotID);
std::optional<TLotBarcode> ParseDeliveryItemBarcode(const QString& Text);

void AddAdditionalBarcode(const QString& Barcode, int ArticleID);
void DeleteAdditionalBarcode(const QString& Barcode, int ArticleID);
