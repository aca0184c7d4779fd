#include "Src/nomenclatures/lookups/DeliveryLookups.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"

namespace {

// The newest earlier lot of the article that has a price in that column.
QVariantList PreviousLot(const QString& PriceColumn, int ArticleID, int DeliveryItemID, TDeliveryKind Store)
{
    return GetQueryValue(
               QString(R"(
        SELECT FIRST 1 DI.%1, DI.VAT
        FROM DELIVERY_ITEM DI
        INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        WHERE DI.ARTICLEID = :ARTICLE AND DI.ID < :ITEM AND DI.%1 >= 0.01 AND D.DEL_TYPE_ID IN (%2)
        ORDER BY D.DEL_DATE DESC, DI.ID DESC)")
                   .arg(PriceColumn, Store == dkFreeSale ? "1, 3" : QString::number(StoreID(Store))),
               {{"ARTICLE", ArticleID}, {"ITEM", DeliveryItemID}})
        .toList();
}

QVariant OfDelivery(const QString& Column, int DeliveryItemID)
{
    return GetQueryValue(
        "SELECT D." + Column +
            " FROM DELIVERY_ITEM DI INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID WHERE DI.ID = :ID",
        {{"ID", DeliveryItemID}});
}

} // namespace

QString DeliveryTypeName(int StoreID)
{
    return QStringList{"", "своб. продажба", "НЗОК", "консигнация"}.value(StoreID);
}

Currency GetPreviousSupplierPriceWithVAT(int ArticleID, int DeliveryItemID, TDeliveryKind Store)
{
    const QVariantList Lot = PreviousLot("SUPPLIER_UNIT_PRICE", ArticleID, DeliveryItemID, Store);
    return RoundCurrencyTo2(rmHalfUp, Lot.value(0).value<Currency>() * (1 + Lot.value(1).toDouble() / 100));
}

Currency GetPreviousBuyPrice(int ArticleID, int DeliveryItemID, TDeliveryKind Store)
{
    return RoundCurrencyTo2(
        rmHalfUp, PreviousLot("BUY_PRICE", ArticleID, DeliveryItemID, Store).value(0).value<Currency>());
}

Currency GetLastNZOKDeliverySalePrice(int ArticleID)
{
    return GetQueryValue(R"(
        SELECT FIRST 1 DI.SALE_PRICE
        FROM DELIVERY_ITEM DI
        INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        WHERE DI.ARTICLEID = :ID AND D.DEL_TYPE_ID = 2
        ORDER BY D.DEL_DATE DESC, DI.ID DESC)",
                         {{"ID", ArticleID}})
        .value<Currency>();
}

double GetArticleLastDeliverySalePrice(int ArticleID, TDeliveryKind Store)
{
    return GetArticleLastDeliveryPrices(ArticleID, Store).SalePrice.ToDouble();
}

int GetDeliveryItemDelType(int DeliveryItemID)
{
    return OfDelivery("DEL_TYPE_ID", DeliveryItemID).toInt();
}

QString DescribeDeliveryWithInvoice(const QString& InvoiceNo, int SupplierID)
{
    const auto Delivery = OpenQuery(R"(
        SELECT DOCUMENT_NO, DEL_DATE, DEL_TYPE_ID
        FROM DELIVERY
        WHERE TRIM(LEADING '0' FROM TRIM(INVOICE_NO)) = TRIM(LEADING '0' FROM CAST(:INVOICE_NO AS VARCHAR(255)))
          AND SUPPLIER_ID = :SUPPLIER_ID
        ORDER BY ID)",
                                    {{"INVOICE_NO", InvoiceNo}, {"SUPPLIER_ID", SupplierID}});
    if (Delivery->IsEmpty())
        return {};
    return QString("Номер: %1, Дата: %2, Тип: %3")
        .arg(Delivery->Field(0).AsString(), Delivery->Field(1).Value().toDate().toString("dd.MM.yyyy"),
             DeliveryTypeName(Delivery->Field(2).AsInteger()));
}

bool ConfirmDuplicateDeliveryInvoice(const QString& InvoiceNo, int SupplierID)
{
    const QString Exists = "Съществува друга доставка със същия номер на фактура и доставчик!\r\n";
    if (!AppOptions->AdvancedOptions()->DoNotAskForAlreadyExistingDelInvoiceNo())
        return ConfirmWithCare(Exists + "Желаете ли да продължите?");
    ShowError(Exists + "\r\n" + DescribeDeliveryWithInvoice(InvoiceNo, SupplierID));
    return false;
}
