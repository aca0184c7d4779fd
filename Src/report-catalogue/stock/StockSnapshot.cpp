#include "Src/report-catalogue/stock/StockSnapshot.h"

#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

#include <QSet>

#include <algorithm>

namespace {

template <typename T>
const T* Find(const std::unordered_map<int, T>& Rows, int ID)
{
    const auto Found = Rows.find(ID);
    return Found == Rows.end() ? nullptr : &Found->second;
}

constexpr int LongestList = 500; // of IDs in a statement

// A condition for the chosen articles. When they are many, all are read and the others left out.
QString OnlyFew(const QString& Column, const std::optional<QSet<int>>& Articles)
{
    return Articles && Articles->size() <= LongestList ? Only(Column, Articles->values()) : QString();
}

} // namespace

TStockSnapshot::TStockSnapshot(TTransaction& Transaction, const TChoice& Choice,
                               const QHash<int, int>& MovedSince)
{
    ReadArticles(Transaction, Choice);
    ReadDeliveries(Transaction, Choice.OfDeliveries);
    ReadLots(Transaction, Choice, MovedSince);
}

void TStockSnapshot::ReadArticles(TTransaction& Transaction, const TChoice& Choice)
{
    const auto Groups = NamesByID(Transaction, "ARTICLE_GROUP"),
               Producers = NamesByID(Transaction, "PRODUCER");
    const QString Conditions = Choice.OfArticles + OnlyFew("ID", Choice.Articles);
    ForEachRow(Transaction, R"(
        SELECT *
        FROM (SELECT ID, CYR_NAME, NAME, GROUP_ID ARTICLE_GROUP_ID, PRODUCER_ID ARTICLE_PRODUCER_ID, SHELF_ID,
                     COALESCE(IS_DRUG, 'F') ARTICLE_IS_DRUG, COALESCE(IS_SALABLE, 'F') ARTICLE_IS_SALABLE, BASE_PRICE,
                     ACTIVE_QUANTITY
              FROM ARTICLE)
        WHERE TRUE)" + Conditions,
               {}, [&](const TStatement& Row) {
                   if (Choice.Articles && !Choice.Articles->contains(Row.Value(0).toInt()))
                       return;
                   TArticle& Article = FArticles[Row.Value(0).toInt()];
                   Article.ID = Row.Value(0).toInt();
                   Article.CyrName = Row.Value(1).toString();
                   Article.Name = Row.Value(2).toString();
                   Article.GroupID = Row.Value(3).toInt();
                   Article.GroupName = Groups.value(Article.GroupID);
                   Article.ProducerID = Row.Value(4).toInt();
                   Article.ProducerName = Producers.value(Article.ProducerID);
                   Article.ShelfID = Row.Value(5).toInt();
                   Article.IsDrug = Row.Value(6).toString();
                   Article.IsSalable = Row.Value(7).toString();
                   if (const QVariant Price = Row.Value(8); !Price.isNull())
                       Article.BasePrice = Price.value<Currency>();
                   Article.ActiveQuantity = Row.Value(9).toString();
               });

    const auto Extend = [&](const QString& Sql, const auto& Set) {
        ForEachRow(Transaction, Sql, {}, [&](const TStatement& Row) {
            if (const auto Found = FArticles.find(Row.Value(0).toInt()); Found != FArticles.end())
                Set(Found->second, Row);
        });
    };
    Extend("SELECT ARTICLE_ID, FACTOR FROM MEASURE WHERE IS_ATOMIC = 'T' AND FACTOR > 1" +
               OnlyFew("ARTICLE_ID", Choice.Articles),
           [](TArticle& Article, const TStatement& Row) { Article.Factor = Row.Value(1).toInt(); });
    Extend("SELECT ID, NZOK_CODE, NZOK_SHELF_ID FROM ARTICLE_NZOK WHERE TRUE" +
               OnlyFew("ID", Choice.Articles),
           [](TArticle& Article, const TStatement& Row) {
               Article.NZOKCode = Row.Value(1).toString();
               Article.FundShelfID = Row.Value(2).toInt();
           });
}

void TStockSnapshot::ReadDeliveries(TTransaction& Transaction, const QString& Conditions)
{
    const auto Types = NamesByID(Transaction, "N_DELIVERY_TYPE");
    ForEachRow(Transaction, R"(
        SELECT *
        FROM (SELECT D.ID, D.DEL_TYPE_ID DELIVERY_TYPE_ID, D.DOCUMENT_NO, D.SUPPLIER_ID, D.INVOICE_NO DELIVERY_INVOICE_NO,
                     D.REMARK, COALESCE(D.IS_TAXED = 'T', FALSE) IS_TAXED, S.IS_OWN_FIRM IS_INTERNAL
              FROM DELIVERY D
              LEFT JOIN DELIVERY_SENDER S ON S.ID = D.ID)
        WHERE TRUE)" + Conditions,
               {}, [&](const TStatement& Row) {
                   TDelivery& Delivery = FDeliveries[Row.Value(0).toInt()];
                   Delivery.ID = Row.Value(0).toInt();
                   Delivery.TypeID = Row.Value(1).toInt();
                   Delivery.TypeName = Types.value(Delivery.TypeID);
                   Delivery.DocumentNo = Row.Value(2).toInt();
                   Delivery.SupplierID = Row.Value(3).toInt();
                   Delivery.InvoiceNo = Row.Value(4).toString();
                   Delivery.Remark = Row.Value(5).toString();
                   Delivery.IsTaxed = Row.Value(6).toBool();
                   Delivery.IsInternal = Row.Value(7).toBool();
               });
}

void TStockSnapshot::ReadLots(TTransaction& Transaction, const TChoice& Choice,
                              const QHash<int, int>& MovedSince)
{
    const QString Sql = QString(R"(
        SELECT L.ID, L.ARTICLEID, L.DELIVERY_ID, L.SHELF_ID, L.QUANTITY_LEFT, L.BUY_PRICE, L.SALE_PRICE, L.VAT %1
        FROM DELIVERY_ITEM L %2
        WHERE TRUE %3)")
                            .arg(Choice.WithParcels ? ", P.PARCEL_NO, P.EXPIRY_DATE" : "",
                                 Choice.WithParcels ? "LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID" : "",
                                 Choice.OfLots + OnlyFew("L.ARTICLEID", Choice.Articles));
    QSet<int> Emptied(MovedSince.keyBegin(), MovedSince.keyEnd()); // moved lots that weren't read yet
    const auto Read = [&](const QString& Conditions) {
        ForEachRow(Transaction, Sql + Conditions, {}, [&](const TStatement& Row) {
            TLot Lot;
            Lot.ID = Row.Value(0).toInt();
            Emptied.remove(Lot.ID);
            Lot.Article = ::Find(FArticles, Row.Value(1).toInt());
            Lot.Delivery = ::Find(FDeliveries, Row.Value(2).toInt());
            if (!Lot.Article || !Lot.Delivery)
                return;
            Lot.ShelfID = Row.Value(3).toInt();
            Lot.Units = Row.Value(4).toInt() - MovedSince.value(Lot.ID);
            Lot.BuyPrice = Row.Value(5).value<Currency>();
            Lot.SalePrice = Row.Value(6).value<Currency>();
            if (Lot.Delivery->IsTaxed)
                Lot.WithVAT = 1 + Row.Value(7).toDouble() / 100;
            if (Choice.WithParcels) {
                Lot.ParcelNo = Row.Value(8).toString();
                Lot.ExpiryDate = Row.Value(9).toDate();
            }
            FLots.push_back(std::move(Lot));
        });
    };
    Read(" AND L.QUANTITY_LEFT <> 0");
    const QList<int> IDs = Emptied.values();
    for (int At = 0; At < IDs.size(); At += LongestList)
        Read(Only("L.ID", IDs.mid(At, LongestList)));
    std::ranges::sort(FLots, {}, &TLot::ID);
}

const TStockSnapshot::TLot* TStockSnapshot::Find(int ID) const
{
    const auto Found = std::ranges::lower_bound(FLots, ID, {}, &TLot::ID);
    return Found == FLots.end() || Found->ID != ID ? nullptr : &*Found;
}

QHash<int, QString> NamesByID(TTransaction& Transaction, const QString& Table)
{
    QHash<int, QString> Names;
    ForEachRow(Transaction, "SELECT ID, NAME FROM " + Table, {},
               [&](const TStatement& Row) { Names.insert(Row.Value(0).toInt(), Row.Value(1).toString()); });
    return Names;
}

QHash<int, Currency> BuyPriceCorrections(TTransaction& Transaction, QDate Day)
{
    QHash<int, Currency> Corrections;
    ForEachRow(Transaction, R"(
        SELECT ID, (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:TO_DATE, L.ID))
        FROM (SELECT DISTINCT P.PRESENT_LOT_ID ID
              FROM INV_COR_ITEM I
              LEFT JOIN SP_TRANSFERRED_LOTS(I.DELIVERY_ITEM_ID) P ON TRUE
              WHERE I.DELTA_PRICE <> 0
                AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = I.DELIVERY_ITEM_ID)) L)",
               {{"TO_DATE", Day.isValid() ? Day : N18Date()}}, [&](const TStatement& Row) {
                   Corrections.insert(Row.Value(0).toInt(), Row.Value(1).value<Currency>());
               });
    return Corrections;
}
