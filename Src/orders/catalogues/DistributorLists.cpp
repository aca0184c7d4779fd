#include "Src/orders/catalogues/DistributorLists.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/nomenclatures/distributor/Catalogue.h"

namespace {

// The rows of a query. Its columns are named like the tags of a file.
class TQueryRows : public TRowReader {
public:
    TQueryRows(const QString& Name, const QString& Sql, int SupplierID)
        : TRowReader(Name), FStatement(DM->MainTransaction, Sql)
    {
        if (FStatement.ParameterNames().contains("SUPPLIER"))
            FStatement.Bind("SUPPLIER", SupplierID);
    }

    void Restart() override
    {
        FTotal = std::exchange(FNo, 0);
        FStatement.Execute();
    }

    bool Next() override
    {
        ++FNo;
        return FStatement.Fetch();
    }

    QString Text(const char* From) const override
    {
        const QVariant Value = FStatement.Value(From);
        if (Value.isNull())
            return {};
        if (Value.metaType() == QMetaType::fromType<Currency>())
            return Value.value<Currency>().ToString();
        const bool IsMoment = Value.typeId() == QMetaType::QDateTime || Value.typeId() == QMetaType::QDate;
        return IsMoment ? Value.toDate().toString(Style.Date) : Value.toString();
    }

    qint64 Done() const override { return FNo; }
    qint64 Total() const override { return FTotal; }

private:
    TStatement FStatement;
    int FTotal = 0; // the number of rows that the pass before has counted
};

const char Goods[] = R"(
    SELECT P.ARTICLE_ID ArticleID, P.PRODUCER_CODE ProducerID, P.CYR_NAME CyrName, P.NHIF_CODE NZOKCode,
           IIF(P.IS_DRUG = 'T', 'True', 'False') isDrug, NULLIF(S.DISCOUNT_PERCENT, 0) DiscountPercent,
           NULLIF(S.NZOK_DISCOUNT_PERCENT, 0) NZOKDiscountPercent,
           NULLIF(COALESCE(S.SALE_PRICE_WITH_DISCOUNT, P.SALE_PRICE), 0) SalePrice,
           NULLIF(COALESCE(S.SALE_PRICE, P.SALE_PRICE), 0) SalePriceNoDisc,
           NULLIF(COALESCE(S.NZOK_SALE_PRICE_WITH_DISCOUNT, P.NHIF_SALE_PRICE), 0) NZOKSalePrice,
           NULLIF(COALESCE(S.NZOK_SALE_PRICE, P.NHIF_SALE_PRICE), 0) NZOKSalePriceNoDisc,
           NULLIF(P.BASE_PRICE, 0) BasePrice, NULLIF(P.NHIF_BASE_PRICE, 0) NZOKBasePrice,
           S.EXPIRY_DATE ExpiryDate, 0 InternetProhibition, 0 IsInZEMMYprogram
    FROM QUARNEL_ARTICLE P
    LEFT JOIN SUPPLIER_ARTICLE S ON S.SUPPLIER_ID = :SUPPLIER AND S.SUPPLIER_ARTICLE_ID = P.ARTICLE_ID)";

const char Producers[] = R"(
    SELECT PRODUCER_CODE ID, MIN(PRODUCER_NAME) NAME
    FROM QUARNEL_ARTICLE
    WHERE PRODUCER_CODE IS NOT NULL
    GROUP BY PRODUCER_CODE)";

const char GoodsInTargetActions[] = R"(
    SELECT DISTINCT P.ARTICLE_ID ArticleID, P.TARGET_PROMO_ID TargetActionID
    FROM QUARNEL_PROMOTION P
    JOIN QUARNEL_ARTICLE A ON A.ARTICLE_ID = P.ARTICLE_ID
    WHERE P.TARGET_PROMO_ID > 0)";

const char TargetActions[] = R"(
    SELECT TARGET_PROMO_ID ID, MIN(INTERNAL_NAME) Name, MIN(START_DATE) StartDate, MAX(END_DATE) EndDate,
           MAX(TARGET_AMOUNT) TargetAmount, 1 Priority,
           IIF(MAX(IS_WEB_DENIED) = 'T', 'True', 'False') isWebDenied, MAX(TARGET_MIN_QUANTITY) TargetMinQty,
           MAX(TARGET_MAX_QUANTITY) TargetMaxQty, MAX(TARGET_RABAT_QUANTITY) RebateQty, 1 ActionTypeID
    FROM QUARNEL_PROMOTION
    WHERE TARGET_PROMO_ID > 0
    GROUP BY TARGET_PROMO_ID)";

// Where all goods of a producer count together, the item is the producer.
const char TargetActionItems[] = R"(
    SELECT DISTINCT TargetActionID, IIF(IS_PRODUCER = 1, PRODUCER_CODE, NULL) ProducerID,
           IIF(IS_PRODUCER = 1, NULL, ARTICLE_ID) ArticleID, MinQuantity, MaxQuantity, DiscountTypeID,
           DiscountPercent, TargetAmount
    FROM (SELECT P.TARGET_PROMO_ID TargetActionID, A.PRODUCER_CODE, P.ARTICLE_ID, P.MIN_QUANTITY MinQuantity,
                 P.MAX_QUANTITY MaxQuantity, CAST(P.PROMO_DISCOUNT_TYPE AS INTEGER) DiscountTypeID,
                 P.PROMO_DISCOUNT_PERCENT DiscountPercent, P.TARGET_AMOUNT TargetAmount,
                 IIF(P.TARGET_AMOUNT > 0 OR P.TARGET_MIN_QUANTITY = P.MIN_QUANTITY, 1, 0) IS_PRODUCER
          FROM QUARNEL_PROMOTION P
          JOIN QUARNEL_ARTICLE A ON A.ARTICLE_ID = P.ARTICLE_ID
          WHERE P.TARGET_PROMO_ID > 0)
    ORDER BY 1)";

const char TargetActionRebates[] = R"(
    SELECT DISTINCT TARGET_PROMO_ID TargetActionID, RABAT_ARTICLE_ID ArticleID, RABAT_QUANTITY Quantity
    FROM QUARNEL_PROMO_REBATE
    WHERE TARGET_PROMO_ID > 0)";

// A row for each article, with the terms of its first five quantities.
QString Promotions()
{
    QString Terms;
    for (int Step = 1; Step <= 5; ++Step)
        for (const auto& [Column, Tag] : {std::pair("PROMO_QUANTITY", "Quantity"),
                                          {"PROMO_DISCOUNT_PERCENT", "PercentDisc"},
                                          {"PROMO_RABAT_QUANTITY", "RabatDisc"},
                                          {"PROMO_RABAT_ARTICLE_ID", "RabatArticleID"},
                                          {"RABAT_NAME", "RabatArticleName"}})
            Terms += QString(", MAX(IIF(STEP = %1, %2, NULL)) %3%4")
                         .arg(Step)
                         .arg(Column, Tag, Step == 1 ? "" : QString::number(Step));
    return "SELECT 1 DelTypeID, ARTICLE_ID ArticleID" + Terms + R"(
            FROM (SELECT P.*, A.NAME RABAT_NAME,
                         ROW_NUMBER() OVER (PARTITION BY P.ARTICLE_ID ORDER BY P.PROMO_QUANTITY, P.ID) STEP
                  FROM (SELECT ID, ARTICLE_ID, PROMO_QUANTITY, PROMO_DISCOUNT_PERCENT, PROMO_RABAT_QUANTITY,
                               PROMO_RABAT_ARTICLE_ID
                        FROM QUARNEL_PROMOTION
                        WHERE PRODUCT_PROMO_ID > 0 AND ARTICLE_ID SIMILAR TO '[0-9]{1,9}') P
                  LEFT JOIN ARTICLE_ORVEL A ON A.ID = CAST(P.PROMO_RABAT_ARTICLE_ID AS INTEGER))
            GROUP BY ARTICLE_ID)";
}

const char PriceList[] = R"(
    SELECT COALESCE(S.NAME, P.CYR_NAME) NAME, COALESCE(S.SALE_PRICE, P.SALE_PRICE) PRICE,
           COALESCE(S.DISCOUNT_PERCENT, 0) DISCOUNT,
           COALESCE(S.SALE_PRICE_WITH_DISCOUNT, P.SALE_PRICE) PRICE_WITH_DISCOUNT, P.ARTICLE_ID SUPPLIER_CODE,
           COALESCE(S.NZOK_SALE_PRICE, P.NHIF_SALE_PRICE) NZOK_PRICE,
           COALESCE(S.NZOK_DISCOUNT_PERCENT, 0) NZOK_DISCOUNT,
           COALESCE(S.NZOK_SALE_PRICE_WITH_DISCOUNT, P.NHIF_SALE_PRICE) NZOK_PRICE_WITH_DISCOUNT,
           COALESCE(S.NZOK_CODE, P.NHIF_CODE) NZOK_CODE,
           COALESCE(S.SUPPLIER_PRODUCER_NAME, P.PRODUCER_NAME) PRODUCER_NAME
    FROM QUARNEL_ARTICLE P
    LEFT JOIN SUPPLIER_ARTICLE S ON S.SUPPLIER_ID = :ID AND S.SUPPLIER_ARTICLE_ID = P.ARTICLE_ID)";

} // namespace

void TakeDistributorLists(int SupplierID)
{
    ReplacePriceList(SupplierID, PriceList);
    // Goods for the fund are found by its code, so only one of them keeps the code.
    ExecSQL(R"(MERGE INTO QUARNEL_ARTICLE A
               USING (SELECT NHIF_CODE, MIN(ID) ID FROM QUARNEL_ARTICLE GROUP BY NHIF_CODE HAVING COUNT(*) > 1) F
               ON F.NHIF_CODE = A.NHIF_CODE AND A.ID > F.ID
               WHEN MATCHED THEN UPDATE SET NHIF_CODE = NULL)");
    const QHash<QString, QString> Queries{{"VERMAKCust.XML", Goods},
                                          {"VERMAKASale.XML", Promotions()},
                                          {"ArticleTargetAction.XML", GoodsInTargetActions},
                                          {"OrvelProducer.XML", Producers},
                                          {"TargetAction.XML", TargetActions},
                                          {"TargetActionItem.XML", TargetActionItems},
                                          {"TargetActionRabat.XML", TargetActionRebates}};
    ReplaceDistributorCatalogue(ReadCatalogue([&](const QString& Name) -> std::unique_ptr<TRowReader> {
        return std::make_unique<TQueryRows>(Name, Queries[Name], SupplierID);
    }));
}
