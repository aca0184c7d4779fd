#pragma once

#include "Platform/values/Currency.h"

#include <QString>

// One value of a record, for whoever needs no more of it. What isn't there reads as 0, empty or false.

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

// Is there stock for the fund of any article whose code replaces this one?
bool HasNZOKStockForMappedCodes(const QString& NZOKCode);
bool HasNZOKStockForMappedCodes(
    int ArticleID); // other articles only; all stores, where the fund may take from them

// Does an invoice, or a supplier, belong to the firm that owns the pharmacy? Blanks around its number count
// with suppliers only.
bool IsInvoiceOfOwnCompany(int InvoiceID);
bool IsSupplierOwnCompany(int SupplierID);
