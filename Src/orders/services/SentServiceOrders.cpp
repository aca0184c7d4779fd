#include "Src/orders/services/SentServiceOrders.h"

#include "Library/exchange/SizedPacking.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/services/DeliveryNoteText.h"

#include <QBuffer>
#include <QDir>

void StoreServiceOrder(TInternetOrder& Order, int SiteID)
{
    ChangeDatabase({}, [&] {
        if (Order.StoredID < 1)
            SetUntilRollback(Order.StoredID, NextID("WS_ORDER_ID"));
        ExecSQL(R"(UPDATE OR INSERT INTO WS_ORDER (ID, DOCUMENT_DATE, SUPPLIER_ID, DELIVERY_TYPE_ID, GEN_TYPE,
                                                   WS_ORDER_CHAIN_OBJECT_ID)
                   VALUES (:ID, :DATE, :SUPPLIER, :STORE, :DEMAND, :SITE))",
                {{"ID", Order.StoredID},
                 {"DATE", N18Now()},
                 {"SUPPLIER", Order.SupplierID},
                 {"STORE", StoreID(Order.Params.Store)},
                 {"DEMAND", int(Order.Params.Demand)},
                 {"SITE", SiteID > 0 ? QVariant(SiteID) : QVariant()}});
        ExecSQL("DELETE FROM WS_ORDER_ITEM WHERE WS_ORDER_ID = :ID", {{"ID", Order.StoredID}});
        for (const TOrderLine& Line : Order.Lines())
            ExecSQL(
                R"(INSERT INTO WS_ORDER_ITEM (ID, WS_ORDER_ID, ARTICLE_ID, SUPPLIER_ARTICLE_ID, QUANTITY, SUPPLIER_PRICE)
                   VALUES (NEXT VALUE FOR WS_ORDER_ITEM_ID, :ORDER_ID, :ARTICLE, :CODE, :QUANTITY, :PRICE))",
                {{"ORDER_ID", Order.StoredID},
                 {"ARTICLE", Line.Article.ID > 0 ? QVariant(Line.Article.ID) : QVariant()},
                 {"CODE", Line.Offer.Code.isEmpty() ? QVariant() : QVariant(Line.Offer.Code)},
                 {"QUANTITY", Line.Ordered},
                 {"PRICE", Line.Price().value_or(0)}});
    });
}

std::vector<TSentLine> ReadServiceOrder(int OrderID)
{
    std::vector<TSentLine> Lines;
    ForEachRow(DM->MainTransaction,
               R"(SELECT ARTICLE_ID, SUPPLIER_ARTICLE_ID, QUANTITY, SUPPLIER_PRICE
                  FROM WS_ORDER_ITEM
                  WHERE WS_ORDER_ID = :ID
                  ORDER BY ID)",
               {{"ID", OrderID}}, [&](const TStatement& Row) {
                   Lines.push_back({.ArticleID = Row.Value("ARTICLE_ID").toInt(),
                                    .Code = Row.Value("SUPPLIER_ARTICLE_ID").toString(),
                                    .Quantity = Row.Value("QUANTITY").toInt(),
                                    .Price = Currency(Row.Value("SUPPLIER_PRICE").toDouble())});
               });
    return Lines;
}

int FindUnconfirmed(int SupplierID)
{
    constexpr int Days = 3; // enough for a weekend
    return GetQueryValue(R"(SELECT MAX(ID) FROM WS_ORDER
                            WHERE SUPPLIER_ID = :SUPPLIER AND SUPPLIER_ORDER_ID IS NULL AND DOCUMENT_DATE >= :DAY
                                  AND WS_ORDER_CHAIN_OBJECT_ID IS NULL)",
                         {{"SUPPLIER", SupplierID}, {"DAY", N18Date().addDays(-Days)}})
        .toInt();
}

void DropRefused(int OrderID)
{
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM WS_ORDER WHERE ID = :ID AND SUPPLIER_ORDER_ID IS NULL", {{"ID", OrderID}});
    });
}

void KeepSupplierNumber(int OrderID, const QString& Number)
{
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE WS_ORDER SET SUPPLIER_ORDER_ID = :NUMBER WHERE ID = :ID",
                {{"NUMBER", Number.left(50)}, {"ID", OrderID}});
    });
}

std::vector<TEarlierLine> ReadServiceOrdersOfToday(const TInternetOrder& Order, int SiteID)
{
    QStringList Goods; // our article and the supplier's code
    for (const TOrderLine& Line : Order.Lines())
        if (!Line.Offer.Code.isEmpty())
            Goods += QString::number(Line.Article.ID) + ' ' + Line.Offer.Code;
    std::vector<TEarlierLine> Ordered;
    for (const QString& Items : ListItems(Goods))
        ForEachRow(DM->MainTransaction, R"(SELECT L.CODE, E.ARTICLE_NAME, E.QUANTITY, E.SUPPLIER_NAME
                                           FROM (SELECT NULLIF(CAST(LEFT(ITEM, POSITION(' ' IN ITEM)) AS INTEGER), 0) ARTICLE,
                                                        SUBSTRING(ITEM FROM POSITION(' ' IN ITEM) + 1) CODE
                                                 FROM SP_LISTED(:ITEMS)) L
                                           LEFT JOIN SP_CHECK_WS_ORDERED(L.ARTICLE, L.CODE, :SUPPLIER, :DAY, :SITE) E ON 1 = 1
                                           WHERE E.QUANTITY IS NOT NULL)",
                   {{"ITEMS", Items}, {"SUPPLIER", Order.SupplierID}, {"DAY", N18Date()}, {"SITE", SiteID}},
                   [&](const TStatement& Row) {
                       Ordered.push_back({Row.Value("CODE").toString(), Row.Value("ARTICLE_NAME").toString(),
                                          Row.Value("QUANTITY").toInt(),
                                          Row.Value("SUPPLIER_NAME").toString()});
                   });
    return Ordered;
}

// The row in which to note an invoice. A supplier may deliver an order in parts: each further invoice gets a
// row of its own beside the order's.
static int RowForInvoice(int SupplierID, const TDeliveryNote& Note)
{
    int First = 0;
    for (const auto Rows = OpenQuery(R"(SELECT ID, SUPPLIER_DOC_NO FROM WS_ORDER
                                        WHERE SUPPLIER_ID = :SUPPLIER AND SUPPLIER_ORDER_ID = :NUMBER
                                        ORDER BY ID)",
                                     {{"SUPPLIER", SupplierID}, {"NUMBER", Note.OrderNumber.left(50)}});
         !Rows->IsEof(); Rows->Next()) {
        const QString InvoiceNo = (*Rows)["SUPPLIER_DOC_NO"].AsString();
        if (InvoiceNo.isEmpty())
            return (*Rows)["ID"].AsInteger();
        if (InvoiceNo == Note.InvoiceNo.left(20))
            return 0;
        if (First == 0)
            First = (*Rows)["ID"].AsInteger();
    }
    if (First == 0)
        return 0;
    const int ID = NextID("WS_ORDER_ID");
    ExecSQL(
        R"(INSERT INTO WS_ORDER (ID, DOCUMENT_DATE, SUPPLIER_ID, DELIVERY_TYPE_ID, GEN_TYPE, SUPPLIER_ORDER_ID)
           SELECT CAST(:ID AS INTEGER), DOCUMENT_DATE, SUPPLIER_ID, DELIVERY_TYPE_ID, GEN_TYPE, SUPPLIER_ORDER_ID
           FROM WS_ORDER
           WHERE ID = :FIRST)",
        {{"ID", ID}, {"FIRST", First}});
    return ID;
}

bool AttachDeliveryNote(int SupplierID, const TDeliveryNote& Note)
{
    if (Note.OrderNumber.isEmpty())
        return false;
    QBuffer Packed;
    Packed.open(QIODevice::ReadWrite);
    StringsToCompressedStream(Packed, ToDeliveryLines(Note));
    bool IsNew = false;
    ChangeDatabase({}, [&] {
        const int OrderID = RowForInvoice(SupplierID, Note);
        IsNew = OrderID > 0;
        if (!IsNew)
            return;
        ExecSQL(R"(UPDATE WS_ORDER
                   SET SUPPLIER_DOC_NO = :NO, SUPPLIER_DOC_DATE = :DATE, DISCOUNT_AMOUNT = :DISCOUNT,
                       NET_AMOUNT_NO_VAT = :WITHOUT_VAT, VAT_AMOUNT = :VAT, NET_AMOUNT = :NET, DOCUMENT_DATA = :DATA
                   WHERE ID = :ID)",
                {{"NO", Note.InvoiceNo.left(20)},
                 {"DATE", Note.Date.isValid() ? QVariant(Note.Date) : QVariant()},
                 {"DISCOUNT", Note.Discount},
                 {"WITHOUT_VAT", Note.NetWithoutVAT},
                 {"VAT", Note.VAT},
                 {"NET", Note.Net},
                 {"DATA", Packed.data()},
                 {"ID", OrderID}});
    });
    return IsNew;
}

QStringList ReadDeliveryLines(int OrderID)
{
    QBuffer Packed;
    Packed.setData(
        GetQueryValue("SELECT DOCUMENT_DATA FROM WS_ORDER WHERE ID = :ID", {{"ID", OrderID}}).toByteArray());
    Packed.open(QIODevice::ReadOnly);
    return Packed.size() == 0 ? QStringList() : CompressedStreamToStrings(Packed);
}

QString SupplierOrdersFolder(int SupplierID)
{
    const QDir Folder(QDir(TAppOptions::ProgramFolder())
                          .filePath("../Orders/SupplierOrders" + QString::number(SupplierID)));
    if (!Folder.mkpath("."))
        throw EError("Папката " + QDir::toNativeSeparators(Folder.path()) + " не може да бъде създадена.");
    return QDir::cleanPath(Folder.path());
}

QStringList ReadDeliveredRefusals(int SupplierID)
{
    return FillStringsFromQuery(R"(SELECT SUPPLIER_ARTICLE_ID FROM SUPPLIER_ARTICLE
                                   WHERE SUPPLIER_ID = :ID AND IS_REJECTION_DELIVERED = 'T')",
                                "SUPPLIER_ARTICLE_ID", {{"ID", SupplierID}});
}
