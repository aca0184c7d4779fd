#pragma once

#include "Src/counter/document/SaleDocument.h"

// What a stored sale of any kind gets on paper, or what becomes of it when it gets nothing.

bool PrintStoredSaleReceipt(TSaleDocument& Sale); // true when the receipt came out

// Cancels the sale and writes its void log. Does nothing
// and answers false when the sale has no unique number.
bool VoidN18Sale(TSaleDocument& Sale);

bool MayBeInvoiced(TSaleDocument& Sale); // by dates and customer; tells the user why not

// Prints the invoice, for which a sale without a number gets one first. Reports is how the names of the three
// layouts begin: "Директна продажба".
void PrintSaleInvoice(TSaleDocument& Sale, const QString& Reports);

// Prints on the printer of prescriptions, copy after copy where that takes no carbon paper.
void PrintPrescriptionBlank(TSaleDocument& Sale, const QString& Report, int Copies = 2);
