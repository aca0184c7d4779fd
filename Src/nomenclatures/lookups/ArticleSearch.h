#pragma once

#include "Src/nomenclatures/lookups/ArticleConditions.h"

// Finding one article by a typed or scanned text. -1 when there is none.

// Finds an article by its number, a barcode, the fund's code or its whole name in either alphabet. A short
// number is taken for the article's own, a longer one for a barcode. With a minus before it, even a short one
// is a barcode.
int FindArticleIDByText(const QString& Text, const TArticleConditions& Of = {});

struct TFoundArticle {
    int ID = -1;
    bool IsSalable = false;
};
TFoundArticle FindArticleIDAndSalableByText(const QString& Text);

int FindArticleIDByNZOKCode(const QString& NZOKCode);

// Asks whether to give an unknown barcode to an article. "Не"
// has the focus, since the code may have been read wrongly.
bool ConfirmNewBarcode(const QString& ScannedCode);

// Gives the barcode to an article and takes it from the one that had it, whose other barcodes stay.
void MoveBarcode(const QString& Barcode, int ToArticleID);

bool IsKnownNZOKCode(const QString& Code); // the code must be in capitals
bool IsKnownMKB(const QString& Code);      // the code must be in capitals
