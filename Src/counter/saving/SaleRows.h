#pragma once

#include "Src/counter/document/SaleDocument.h"

// The rows that every kind of sale has. These run inside the change of the database that saves it.

class ELotRanShort : public EError {
public:
    ELotRanShort(TSaleLine& Line, const QString& Message) : EError(Message), Line(Line) {}
    TSaleLine& Line;
};

// SALE and the cards; for a new sale also its number and the fiscal record. Then the kind's own.
void StoreSaleHeader(TSaleDocument& Sale, bool IsNew);

// Brings SALE_ITEM, the rows beside it and the lots into line with the parts. Raises ELotRanShort.
void StoreSaleItems(TSaleDocument& Sale, bool IsNew);

// The articles keep their names on what is issued now, whatever they are called later.
void KeepInvoicedNames(int SaleID);

bool AreItemsStored(const TSaleDocument& Sale); // with just these lots, quantities and prices
