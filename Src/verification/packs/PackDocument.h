#pragma once

#include "Src/verification/commands/CommandType.h"

#include <QString>

// The documents whose lines carry packs. The numbers are stored.
enum TPackDocument { pdNone, pdDelivery, pdSale, pdInvCor, pdSaleCor };

// What a kind of document does with its packs, and where it keeps them.
struct TPackDocumentKind {
    TCommandType Command;
    QString Lines;  // the table of its lines
    QString Header; // their column that names the document

    QString LineColumn() const { return Lines + "_ID"; }
    QString PacksTable() const { return "EMVS_" + Lines + "_INFO"; }
};

inline const TPackDocumentKind& KindOf(TPackDocument Document)
{
    static const TPackDocumentKind Kinds[] = {{ctNone, {}, {}},
                                              {ctVerify, "DELIVERY_ITEM", "DELIVERY_ID"},
                                              {ctSupply, "SALE_ITEM", "SALE_ID"},
                                              {ctDecommission, "INV_COR_ITEM", "INV_COR_ID"},
                                              {ctReactivate, "SALE_COR_ITEM", "SALE_COR_ID"}};
    return Kinds[Document];
}
