#pragma once

#include "Src/nomenclatures/lookups/ArticleConditions.h"

// Finding one article by what was typed or scanned. -1 when there is none.

// By its number, a barcode, the fund's code or its whole name in either alphabet. A short number is the
// article's own, a longer one a barcode; a minus before it says that it is a barcode, however short.
int FindArticleIDByText(const QString& Text, const TArticleConditions& Of = {});

struct TFoundArticle {
    int ID = -1;
    bool IsSalable = false;
};
TFoundArticle FindArticleIDAndSalableByText(const QString& Text);

int FindArticleIDByNZOKCode(const QString& NZOKCode);

// Nobody has it. Shall it be given to an article? "Не" has the focus: it may be a maimed one.
bool ConfirmNewBarcode(const QString& ScannedCode);

// Gives it to the article and takes it from the one that had it, whose other barcodes stay.
void MoveBarcode(const QString& Barcode, int ToArticleID);

bool IsKnownNZOKCode(const QString& Code); // in capitals
bool IsKnownMKB(const QString& Code);      // the same
