#include "Src/report-catalogue/ledger/LedgerLots.h"

#include "Platform/db/Statement.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

TLedgerLots::TLedgerLots(TTransaction& Transaction, const TLotChoice& Choice,
                         const QHash<int, int>& MovedSince)
    : Lots(Transaction), Articles(Transaction), Deliveries(Transaction)
{
    ReadLots(Choice, MovedSince);
    Articles.Read(R"(
        SELECT *
        FROM (SELECT ID ARTICLE_ID, CYR_NAME ARTICLE_CYR_NAME, NAME ARTICLE_NAME, GROUP_ID ARTICLE_GROUP_ID,
                     PRODUCER_ID ARTICLE_PRODUCER_ID, SHELF_ID ARTICLE_SHELF_ID, IS_DRUG ARTICLE_IS_DRUG,
                     COALESCE(IS_SALABLE, 'F') ARTICLE_IS_SALABLE, BASE_PRICE ARTICLE_BASE_PRICE,
                     ACTIVE_QUANTITY ARTICLE_ACTIVE_QUANTITY
              FROM ARTICLE)
        WHERE TRUE)" +
                  Choice.OfArticles);
    Deliveries.Read(R"(
        SELECT *
        FROM (SELECT ID DELIVERY_ID, DEL_TYPE_ID DELIVERY_TYPE_ID, DOCUMENT_NO DELIVERY_DOCUMENT_NO, SUPPLIER_ID,
                     INVOICE_NO DELIVERY_INVOICE_NO, REMARK DELIVERY_REMARK, COALESCE(IS_TAXED, 'F') DELIVERY_IS_TAXED
              FROM DELIVERY)
        WHERE TRUE)" +
                    Choice.OfDeliveries);
    std::vector<int> Factors(Articles.Count(), 1);
    ForEachRow(Transaction, "SELECT ARTICLE_ID, FACTOR FROM MEASURE WHERE FACTOR > 1 AND IS_ATOMIC = 'T'", {},
               [&](const TStatement& Row) {
                   if (const int Article = Articles.Find(Row.Value(0).toInt()); Article >= 0)
                       Factors[Article] = Row.Value(1).toInt();
               });

    const int ArticleID = Lots.Column("ARTICLEID"), DeliveryID = Lots.Column("LOT_DELIVERY_ID"),
              Left = Lots.Column("LEFT_NOW"), Price = Lots.Column("BUY_PRICE"), VAT = Lots.Column("VAT"),
              Store = Deliveries.Column("DELIVERY_TYPE_ID"), IsTaxed = Deliveries.Column("DELIVERY_IS_TAXED");
    FPlaceOfRow.resize(Lots.Count(), -1);
    FChosen.reserve(Lots.Count());
    TLot Lot{};
    for (int Row = 0; Row < Lots.Count(); ++Row) {
        const int Delivery = Deliveries.Find(Lots.Value(Row, DeliveryID).toInt());
        Lot.Article = Articles.Find(Lots.Value(Row, ArticleID).toInt());
        if (Lot.Article < 0 || Delivery < 0)
            continue;
        if (FChosen.empty() || Delivery != Lot.Delivery) { // its lots mostly follow each other
            Lot.Delivery = Delivery;
            Lot.Store = Deliveries.Value(Delivery, Store).toInt();
            Lot.IsTaxed = Deliveries.Value(Delivery, IsTaxed) == "T";
        }
        Lot.ID = Lots.Value(Row, 0).toInt();
        Lot.Row = Row;
        Lot.Units = Lots.Value(Row, Left).toInt() - MovedSince.value(Lot.ID);
        Lot.Factor = Factors[Lot.Article];
        Lot.InvoicedPrice = Lots.Value(Row, Price).value<Currency>();
        Lot.WithVAT = Lot.IsTaxed ? 1 + Lots.Value(Row, VAT).toDouble() / 100 : 1;
        FPlaceOfRow[Row] = static_cast<int>(FChosen.size());
        FChosen.push_back(Lot);
    }
}

void TLedgerLots::ReadLots(const TLotChoice& Choice, const QHash<int, int>& MovedSince)
{
    const QString Select =
        QString(R"(
        SELECT L.ID ADELIVERY_ITEM_ID, L.ARTICLEID, L.DELIVERY_ID LOT_DELIVERY_ID, L.QUANTITY_LEFT LEFT_NOW, L.BUY_PRICE,
               L.VAT, L.SALE_PRICE SALE_PRICE_NOW %1
        FROM DELIVERY_ITEM L %2
        WHERE TRUE %3)")
            .arg(Choice.WithParcels
                     ? ", L.SHELF_ID, P.PARCEL_NO PARCEL_PARCEL_NO, P.EXPIRY_DATE PARCEL_EXPIRY_DATE"
                     : "",
                 Choice.WithParcels ? "LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID" : "", Choice.OfLots);
    Lots.Read(Select + " AND L.QUANTITY_LEFT <> 0");

    QList<int> Emptied = MovedSince.keys();
    Emptied.removeIf([&](int ID) { return Lots.Find(ID) >= 0; });
    std::ranges::sort(Emptied);
    constexpr int LongestList = 500;
    for (int At = 0; At < Emptied.size(); At += LongestList)
        Lots.Read(Select + Only("L.ID", Emptied.mid(At, LongestList)));
}

const TLedgerLots::TLot* TLedgerLots::Find(int ID) const
{
    const int Row = Lots.Find(ID);
    return Row < 0 || FPlaceOfRow[Row] < 0 ? nullptr : &FChosen[FPlaceOfRow[Row]];
}

QHash<int, Currency> BuyPriceCorrections(TTransaction& Transaction, QDate Day)
{
    QHash<int, Currency> Corrections;
    ForEachRow(Transaction, R"(
        SELECT ID, (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:TO_DATE, L.ID))
        FROM (SELECT DISTINCT DELIVERY_ITEM_ID ID FROM INV_COR_ITEM WHERE DELTA_PRICE <> 0) L)",
               {{"TO_DATE", Day.isValid() ? Day : QVariant()}}, [&](const TStatement& Row) {
                   Corrections.insert(Row.Value(0).toInt(), Row.Value(1).value<Currency>());
               });
    return Corrections;
}
