#pragma once

#include "Platform/values/Currency.h"

#include <QDate>
#include <QHash>
#include <QSet>

#include <optional>
#include <unordered_map>
#include <vector>

class TTransaction;

// The lots of the pharmacy in memory, each with its article and its delivery, as they were at a moment. It is
// for reports on the whole stock: in the server, each of 100,000 lots would cost them half a dozen lookups.
//
//     const TStockSnapshot Stock(Transaction(), {.OfArticles = Only("ARTICLE_GROUP_ID", 7)}, MovedSince);
//     for (const TStockSnapshot::TLot& Lot : Stock.Lots())
//         Total += Lot.Packs(Lot.Units) * Lot.BuyPrice.ToDouble();
class TStockSnapshot {
public:
    struct TArticle {
        int ID = 0, GroupID = 0, ProducerID = 0, ShelfID = 0, FundShelfID = 0;
        QString CyrName, Name, GroupName, ProducerName, NZOKCode, ActiveQuantity;
        QString IsDrug, IsSalable; // flags, as layouts compare them
        std::optional<Currency> BasePrice;
        int Factor = 1; // units in a pack
    };
    struct TDelivery {
        int ID = 0, TypeID = 0, DocumentNo = 0, SupplierID = 0;
        QString TypeName, InvoiceNo, Remark;
        bool IsTaxed = false, IsInternal = false; // it came from the pharmacy's own firm
    };
    struct TLot {
        int ID = 0, ShelfID = 0, Units = 0;
        const TArticle* Article = nullptr;
        const TDelivery* Delivery = nullptr;
        Currency BuyPrice, SalePrice; // that of the invoice, and the present one
        double WithVAT = 1;           // a price divided by this is net
        QString ParcelNo;
        QDate ExpiryDate;

        double Packs(int Units) const { return double(Units) / Article->Factor; }
    };

    // Which lots are meant: conditions in SQL, each beginning with
    // AND, on the columns that are named in StockSnapshot.cpp.
    struct TChoice {
        QString OfArticles, OfDeliveries, OfLots;
        std::optional<QSet<int>> Articles = {}; // only these
        bool WithParcels = false;
    };

    // MovedSince tells by how many units each lot has changed since the moment. Lots that were empty then are
    // there, too, if something has moved in them.
    TStockSnapshot(TTransaction& Transaction, const TChoice& Choice, const QHash<int, int>& MovedSince);
    TStockSnapshot(const TStockSnapshot&) = delete;

    const std::vector<TLot>& Lots() const { return FLots; } // by their IDs
    const TLot* Find(int ID) const;                         // nullptr for a lot that the choice leaves out

private:
    void ReadArticles(TTransaction& Transaction, const TChoice& Choice);
    void ReadDeliveries(TTransaction& Transaction, const QString& Conditions);
    void ReadLots(TTransaction& Transaction, const TChoice& Choice, const QHash<int, int>& MovedSince);

    std::unordered_map<int, TArticle> FArticles;
    std::unordered_map<int, TDelivery> FDeliveries;
    std::vector<TLot> FLots;
};

// How corrections have changed the buy prices of lots, up to and with a day; an invalid day means today.
QHash<int, Currency> BuyPriceCorrections(TTransaction& Transaction, QDate Day);

// The NAMEs of a small table, which is the program's own.
QHash<int, QString> NamesByID(TTransaction& Transaction, const QString& Table);
