#include "Src/counter/document/Lots.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/stock/issues/Izpisvane.h"

namespace {

// %1 is the quantity that the sale holds of a lot.
const QString SelectLots = R"(
    SELECT L.ID, FN_LOT_PRESENT(L.ID, CURRENT_CONNECTION) + %1 AVAILABLE, P.PARCEL_NO, P.EXPIRY_DATE, H.NAME SHELF, L.STICKER,
           L.SALE_PRICE, L.BUY_PRICE, L.SUPPLIER_UNIT_PRICE, L.VAT,
           IIF(P.IS_BLOCKED = 'T' OR L.IS_NOT_FOR_SALE = 'T', 'T', 'F') IS_HELD_BACK,
           (SELECT SUM(I.QUANTITY)
            FROM INV_COR_TRANSFORM_LOT H
            JOIN INV_COR_TRANSFORM T ON T.ID = H.TRANSFORM_ID
            JOIN INV_COR_ITEM I ON I.INV_COR_ID = T.SVC_INV_COR_ID AND I.DELIVERY_ITEM_ID + 0 = L.ID
            WHERE H.DELIVERY_ITEM_ID = L.ID AND T.CONNECTION_ID = CURRENT_CONNECTION) OF_PROTOCOL,
           D.DEL_TYPE_ID, D.DOCUMENT_NO, D.DEL_DATE, D.SUPPLIER_ID, S.NAME SUPPLIER, D.INVOICE_NO, D.INVOICE_DATE
    FROM DELIVERY_ITEM L
    LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
    LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
    LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
    LEFT JOIN SHELF H ON H.ID = L.SHELF_ID
    WHERE )";

const QString HeldBySale = R"((SELECT COALESCE(SUM(I.GIVEN_QUANTITY), 0)
                               FROM SALE_ITEM I
                               WHERE I.SALE_ID = :SALE AND I.DELIVERY_ITEM_ID + 0 = L.ID))";

// Follows the order of TLotOrder.
const char* const LotOrderColumns[] = {"D.DEL_DATE", "P.EXPIRY_DATE", "L.SALE_PRICE", "L.QUANTITY_LEFT",
                                       "S.NAME",     "H.ID",          "P.PARCEL_NO",  "D.DEL_TYPE_ID"};

TLot LotOf(TDataSet& Row)
{
    // Of a recalled batch only as much can be sold as the protocol has given to the customer, who keeps it.
    // What lies on the shelf stays there.
    const bool IsOfProtocol = !Row["OF_PROTOCOL"].IsNull();
    const int Most =
        IsOfProtocol && Row["IS_HELD_BACK"].AsBoolean() ? Row["OF_PROTOCOL"].AsInteger() : INT_MAX;
    return {.ID = Row["ID"].AsInteger(),
            .Available = std::min(Row["AVAILABLE"].AsInteger(), Most),
            .ParcelNo = Row["PARCEL_NO"].AsString(),
            .ExpiryDate = Row["EXPIRY_DATE"].AsDate(),
            .Shelf = Row["SHELF"].AsString(),
            .Sticker = Row["STICKER"].AsString(),
            .SalePrice = Row["SALE_PRICE"].AsCurrency(),
            .BuyPrice = Row["BUY_PRICE"].AsCurrency(),
            .SupplierUnitPrice = Row["SUPPLIER_UNIT_PRICE"].AsCurrency(),
            .VAT = Row["VAT"].AsFloat(),
            .IsOfProtocol = IsOfProtocol,
            .DeliveryType = Row["DEL_TYPE_ID"].AsInteger(),
            .DeliveryNo = Row["DOCUMENT_NO"].AsInteger(),
            .DeliveryDate = Row["DEL_DATE"].AsDateTime(),
            .SupplierID = Row["SUPPLIER_ID"].AsInteger(),
            .Supplier = Row["SUPPLIER"].AsString(),
            .InvoiceNo = Row["INVOICE_NO"].AsString(),
            .InvoiceDate = Row["INVOICE_DATE"].AsDate()};
}

} // namespace

Currency TLot::SupplierUnitPriceVAT() const
{
    return ToCents(SupplierUnitPrice * (1 + VAT / 100));
}

QList<TLot> LoadLots(const TLotQuery& Query)
{
    const bool IsStored = Query.SaleID >= 0;
    TParams Params{{"ARTICLE", Query.ArticleID}};
    QStringList Conditions{"L.ARTICLEID = :ARTICLE",
                           "FN_MAY_BE_SOLD(L.ID, L.IS_NOT_FOR_SALE, P.IS_BLOCKED, CURRENT_CONNECTION)",
                           IsStored ? "L.QUANTITY_LEFT + " + HeldBySale + " > 0" : "L.QUANTITY_LEFT > 0"};
    if (IsStored)
        Params.append({"SALE", Query.SaleID});
    if (Query.LotID >= 0) {
        Conditions += "L.ID = :LOT";
        Params.append({"LOT", Query.LotID});
    }
    if (Query.Store != TLotStore::Any)
        Conditions +=
            Query.Store == TLotStore::Free ? "D.DEL_TYPE_ID + 0 IN (1, 3)" : "D.DEL_TYPE_ID + 0 = 2";
    if (Query.Suppliers == TLotSuppliers::Ordinary)
        Conditions += "COALESCE(S.IS_SPECIAL, 'F') = 'F'";
    if (Query.Suppliers == TLotSuppliers::Special) // goods that have changed their code serve both kinds
        Conditions += QString("(S.IS_SPECIAL = 'T' OR S.ID = %1)").arg(CodeTransferPartnerID);
    if (Query.NeedsShelf)
        Conditions += "H.ID IS NOT NULL";

    QString Order;
    for (const TLotOrder Criterion : Query.Order)
        Order += QString(LotOrderColumns[Criterion]) + ", ";

    QList<TLot> Lots;
    const auto Rows = OpenQuery(SelectLots.arg(IsStored ? HeldBySale : "0") + Conditions.join(" AND ") +
                                    " ORDER BY " + Order + "L.ID",
                                Params);
    for (; !Rows->IsEof(); Rows->Next())
        if (const TLot Lot = LotOf(*Rows); Lot.Available > 0)
            Lots.append(Lot);
    std::ranges::stable_partition(Lots, std::not_fn(&TLot::IsExpired));
    std::ranges::stable_partition(Lots, &TLot::IsOfProtocol);
    return Lots;
}

TLot LoadLot(int ID)
{
    const auto Row = OpenQuery(SelectLots.arg(0) + "L.ID = :ID", {{"ID", ID}});
    if (Row->IsEmpty())
        throw EError("Партидата вече не съществува. Въведете стоката отново.");
    return LotOf(*Row);
}

int TotalAvailable(const QList<TLot>& Lots)
{
    int Sum = 0;
    for (const TLot& Lot : Lots)
        Sum += Lot.Available;
    return Sum;
}

int TotalTaken(const QList<TLot>& Lots)
{
    int Sum = 0;
    for (const TLot& Lot : Lots)
        Sum += Lot.Taken;
    return Sum;
}

int Pour(QList<TLot>& Lots, int Delta, int Step)
{
    for (TLot& Lot : Lots) {
        const int Moved = std::clamp(Delta, -Lot.Taken, Lot.Available - Lot.Taken) / Step * Step;
        Lot.Taken += Moved;
        Delta -= Moved;
    }
    return Delta;
}
