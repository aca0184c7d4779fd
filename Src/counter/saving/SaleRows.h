#pragma once

#include "Src/counter/document/SaleDocument.h"

// Stores the rows that every kind of sale has. Call these
// inside the change of the database that saves the sale.

class ELotRanShort : public EError {
public:
    ELotRanShort(TSaleLine& Line, const QString& Message) : EError(Message), Line(Line) {}
    TSaleLine& Line;
};

// Stores SALE and the cards; for a new sale also its number
// and the fiscal record. The kind's own header follows.
void StoreSaleHeader(TSaleDocument& Sale, bool IsNew);

// Brings SALE_ITEM, the rows beside it and the lots into line with the parts. Raises ELotRanShort.
void StoreSaleItems(TSaleDocument& Sale, bool IsNew);

// Keeps the present names of the articles for what is issued now, whatever they are called later.
void KeepInvoicedNames(int SaleID);

bool AreItemsStored(const TSaleDocument& Sale); // lots, quantities and prices are the same
