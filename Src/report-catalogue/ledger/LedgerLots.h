#pragma once

#include "Platform/values/Currency.h"
#include "Src/report-catalogue/ledger/RowsByID.h"

#include <QDate>

// Which lots a report is about; each is a run of " AND ...".
struct TLotChoice {
    QString OfArticles = {};   // on the columns of TLedgerLots::Articles
    QString OfDeliveries = {}; // on those of Deliveries
    QString OfLots = {};       // on the lot L and, with WithParcels, its parcel P
    bool WithParcels = false;
};

// The chosen lots as they were at a moment: those in stock now, and those that have moved since. It costs one
// pass over the lots, the articles and the deliveries.
class TLedgerLots {
public:
    struct TLot {
        int ID;
        int Row, Article, Delivery; // its rows in the three tables below
        int Units;                  // at the moment
        int Factor;                 // units in a pack
        int Store;
        bool IsTaxed;
        Currency InvoicedPrice; // of a pack
        double WithVAT;         // divides its buy prices into net ones
    };

    // MovedSince has the sum of the movements of each lot from that moment on.
    TLedgerLots(TTransaction& Transaction, const TLotChoice& Choice, const QHash<int, int>& MovedSince);

    const std::vector<TLot>& All() const { return FChosen; }
    const TLot* Find(int ID) const; // null for one that isn't chosen

    TRowsByID Lots, Articles, Deliveries;

private:
    void ReadLots(const TLotChoice& Choice, const QHash<int, int>& MovedSince);

    std::vector<TLot> FChosen;
    std::vector<int> FPlaceOfRow; // in FChosen, or -1
};

// By how much corrections had changed the buy prices of lots at the end of a day; without one, by now.
QHash<int, Currency> BuyPriceCorrections(TTransaction& Transaction, QDate Day);
