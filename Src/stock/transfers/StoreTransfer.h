#pragma once

#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/DeliveryKind.h"

class TDelivery;

// Raises when the packs of two articles hold different numbers of smallest units: quantities count these
// units, and would be another number of packs in the other article.
void CheckSamePacks(int Factor, int OtherFactor);

// Moves a quantity of one lot to another store or another article: a protocol takes it out, and a goods
// receipt brings it in as a new lot. The transfers of a day share one such pair of documents, until that is
// too old or too long.
//
//     TStoreTransfer Transfer;
//     Transfer.TransferQuantity(UserID, dkNZOK, dkFreeSale, {LotID, ArticleID, PackFactor}, Quantity, -1);
//     const int NewLotID = Transfer.GetDestDelItemID(LotID);
class TStoreTransfer {
public:
    bool IsNZOKLinkedArticlesTransfer = false; // such transfers have documents of their own

    // A unit of work, or a part of the caller's. With a DestArticleID of -1 the goods keep their article.
    void TransferQuantity(int UserID, TDeliveryKind From, TDeliveryKind To, const TKnownLot& Lot,
                          int Quantity, int DestArticleID);

    // The newest one; -1 for a lot that these documents don't move.
    int GetDestDelItemID(int SrcDelItemID) const;
    int SupplierID() const { return FSupplierID; } // the supplier of the goods receipt

private:
    struct TSource;

    bool FindOpenPair(const TSource& Source, TDelivery& Receipt);
    void BeginPair(const TSource& Source, int UserID, TDelivery& Receipt);
    int ChooseSupplier(const TSource& Source) const;
    int ChooseCustomer() const;

    int FID = -1;
    int FSrcDocID = -1;
    int FSupplierID = -1;
};
