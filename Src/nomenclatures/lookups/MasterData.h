#pragma once

#include "Platform/values/Currency.h"

#include <QString>

// Single values of records, when no more of them is needed. Missing ones read as 0, empty or false.

QString GetArticleCyrName(int ArticleID);
QString GetArticleBarcode1(int ArticleID);
QString GetArticleBarcode2(int ArticleID);
bool IsArticleBarcodePrinted(int ArticleID);
int GetArticleDrugTypeID(int ArticleID);
QString GetArticleNZOKCode(int ArticleID);
Currency GetArticleReimbursement(int ArticleID);

int GetAtomicMeasureFactor(int ArticleID);
QString GetAtomicMeasureName(int ArticleID);

QString GetShelfName(int ShelfID);
QString DescribeShelf(int ShelfID); // name/description
QString GetSupplierName(int SupplierID);
QString GetArticleGroupName(int GroupID);

// Whether there is stock for the fund of any article whose code can replace this one.
bool HasNZOKStockForMappedCodes(const QString& NZOKCode);
bool HasNZOKStockForMappedCodes(
    int ArticleID); // leaves out the article itself; counts all stores when the fund may take from them

// Whether an invoice or a supplier belongs to the firm that owns the pharmacy. For suppliers, blanks around
// the firm's number don't count.
bool IsInvoiceOfOwnCompany(int InvoiceID);
bool IsSupplierOwnCompany(int SupplierID);
