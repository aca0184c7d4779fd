#pragma once

#include "Src/counter/document/SaleDocument.h"

// What a stored sale of any kind gets on paper, or what becomes of it when it gets nothing.

bool PrintStoredSaleReceipt(TSaleDocument& Sale); // true when it came out

// Cancels it and writes its void log. False, and nothing done, when it has no unique number.
bool VoidN18Sale(TSaleDocument& Sale);

bool MayBeInvoiced(TSaleDocument& Sale); // by its dates and its customer; the user is told why not

// The sale gets its invoice number first when it has none. Reports is how the names of its three layouts
// begin: "Директна продажба".
void PrintSaleInvoice(TSaleDocument& Sale, const QString& Reports);

// On the printer of prescriptions; copy after copy where that takes no carbon paper.
void PrintPrescriptionBlank(TSaleDocument& Sale, const QString& Report, int Copies = 2);
