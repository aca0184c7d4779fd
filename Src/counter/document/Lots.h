#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/ProgramClock.h"

#include <QDateTime>

// What lots can be sorted by, always ascending. Users' settings store these numbers.
enum TLotOrder {
    loDeliveryDate,
    loExpiryDate,
    loSalePrice,
    loQuantityLeft,
    loSupplier,
    loShelf,
    loParcelNo,
    loDeliveryType
};

enum class TLotStore { Free, Fund, Any }; // free sale includes consignment
enum class TLotSuppliers { Any, Ordinary, Special };

// Which lots of an article a sale may take from. Blocked batches and lots that are held back never qualify.
struct TLotQuery {
    int ArticleID = -1;
    int SaleID = -1; // a stored sale may take again what it holds
    int LotID = -1;  // the only lot that is asked for
    TLotStore Store = TLotStore::Free;
    TLotSuppliers Suppliers = TLotSuppliers::Any;
    bool NeedsShelf = false;
    // Lots that have expired stand last, whatever the order. Equal ones stand as they were entered.
    QList<TLotOrder> Order = {loDeliveryDate};
};

// A lot as it is offered to a line of a sale. Quantities are atomic units, prices those of a pack.
struct TLot {
    int ID = -1;
    int Available = 0; // what is left, and what this sale holds already
    int Taken = 0;

    QString ParcelNo = {};
    QDate ExpiryDate = {};
    QString Shelf = {};
    QString Sticker = {};
    Currency SalePrice = {};
    Currency BuyPrice = {};
    Currency SupplierUnitPrice = {}; // without VAT
    double VAT = 0;
    // Given out with a protocol that becomes this sale: the customer has the goods, so they come first.
    bool IsOfProtocol = false;

    int DeliveryType = 0;
    int DeliveryNo = 0;
    QDateTime DeliveryDate = {};
    int SupplierID = -1;
    QString Supplier = {};
    QString InvoiceNo = {};
    QDate InvoiceDate = {};

    bool IsExpired() const { return ExpiryDate.isValid() && ExpiryDate < N18Date(); }
    void Take(int Quantity) { Taken = std::clamp(Quantity, 0, Available); }
    Currency SupplierUnitPriceVAT() const;
};

QList<TLot> LoadLots(const TLotQuery& Query);
TLot LoadLot(int ID); // loads a lot whatever its state; raises when there is none

int TotalAvailable(const QList<TLot>& Lots);
int TotalTaken(const QList<TLot>& Lots);

// Takes Delta more from the first lots that have room, or gives a negative Delta back to the first that were
// taken from, in multiples of Step. Answers the quantity that found no room.
int Pour(QList<TLot>& Lots, int Delta, int Step = 1);
