#pragma once

#include "Platform/values/ProductCode.h"

// An article has two main barcodes and any number of additional ones. No two articles share one.

constexpr int BarcodeLength = 20; // what is stored; longer codes are cut

// What is stored and searched for a scanned or typed text.
QString ReadBarcode(const QString& Text);

int FindArticleIDByBarcode(const QString& Barcode); // by any of them; -1 when there is none
int FindArticleIDByAdditionalBarcode(const QString& Barcode);

// Which article uses the barcode and how, in words for the user; empty when nobody does, but for one article
// that may.
QString DescribeBarcodeUse(const QString& Barcode, int ExceptArticleID = -1);

// One with the length of a maker's barcode has his check digit; the user is asked about any other.
bool ConfirmBarcode(const QString& Barcode);

void AddAdditionalBarcode(const QString& Barcode, int ArticleID);
void DeleteAdditionalBarcode(const QString& Barcode, int ArticleID);
