#include "Src/deliveries/suppliers/SupplierCatalogue.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"

QDateTime GetWSOrderLastNomUpdateDate(int SupplierID)
{
    return GetQueryValue("SELECT LAST_NOM_UPDATE_DATE FROM WS_ORDER_SETTINGS WHERE SUPPLIER_ID = :ID",
                         {{"ID", SupplierID}})
        .toDateTime();
}

bool IsSupplierNomenclatureUpdateDue(int SupplierID)
{
    if (!QueryHasRows("SELECT 1 FROM WS_ORDER_SETTINGS WHERE SUPPLIER_ID = :ID", {{"ID", SupplierID}}))
        return false;
    const QDate Last = GetWSOrderLastNomUpdateDate(SupplierID).date();
    return !Last.isValid() || Last.daysTo(N18Date()) >= GeneralOptions->ArticleSupplierUpdateDaysInterval();
}

void SetWSOrderLastNomUpdateDate(int SupplierID, const QDateTime& Moment)
{
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE WS_ORDER_SETTINGS SET LAST_NOM_UPDATE_DATE = :MOMENT WHERE SUPPLIER_ID = :ID",
                {{"MOMENT", Moment}, {"ID", SupplierID}});
    });
}

void CopySupplierArticlesToPriceList(int SupplierID)
{
    ReplacePriceList(SupplierID, R"(SELECT NAME, SALE_PRICE, DISCOUNT_PERCENT, SALE_PRICE_WITH_DISCOUNT,
                                           SUPPLIER_ARTICLE_ID, NZOK_SALE_PRICE, NZOK_DISCOUNT_PERCENT,
                                           NZOK_SALE_PRICE_WITH_DISCOUNT, NZOK_CODE, SUPPLIER_PRODUCER_NAME
                                    FROM SUPPLIER_ARTICLE
                                    WHERE SUPPLIER_ID = :ID)");
}

void ReplacePriceList(int SupplierID, const QString& Goods)
{
    const TParams Supplier{{"ID", SupplierID}};
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM ARTICLE_SUPPLIER WHERE SUPPLIER_ID = :ID", Supplier);
        ExecSQL(R"(INSERT INTO ARTICLE_SUPPLIER (
                       ID, SUPPLIER_ID, NAME, PRICE, DISCOUNT, PRICE_WITH_DISCOUNT, SUPPLIER_CODE, NZOK_PRICE,
                       NZOK_DISCOUNT, NZOK_PRICE_WITH_DISCOUNT, NZOK_CODE, PRODUCER_NAME)
                   SELECT NEXT VALUE FOR ARTICLE_SUPPLIER_ID, CAST(:ID AS INTEGER), G.*
                   FROM ()" +
                    Goods + ") G",
                Supplier);
        if (!RecordExistsByKey("SUPPLIER_PRICELIST_FORMATS", "ID", SupplierID))
            ExecSQL(R"(INSERT INTO SUPPLIER_PRICELIST_FORMATS (
                           ID, NAME, CODE, PRODUCER, PRICE, DISCOUNT, PRICE_WITH_DISCOUNT, NZOK_CODE, NZOK_PRICE,
                           NZOK_DISCOUNT, NZOK_PRICE_WITH_DISCOUNT, USE_NZOK_PRICE_LINE, NZOK_PRICE_LINE,
                           NZOK_PRICE_LINE_VALUE, CSV_DELIMITER, REMOVE_QUOTING_SYMBOLS)
                       VALUES (:ID, '', '', '', '', '', '', '', '', '', '', 'F', '', '', ';', 'T'))",
                    Supplier);
        ExecSQL(
            "UPDATE SUPPLIER_PRICELIST_FORMATS SET LAST_PRICELIST_UPDATE = CURRENT_TIMESTAMP WHERE ID = :ID",
            Supplier);
    });
}

QString FormatChainArticlePromotions(int ChainArticleID, TDeliveryKind Store)
{
    const auto Row = OpenQuery(R"(SELECT P.*, P2.*, A.NAME
                                  FROM ACTION_ARTICLE_ORVEL P
                                  JOIN ACTION_ARTICLE_ORVEL2 P2 ON P2.ID = P.ID
                                  LEFT JOIN ARTICLE_ORVEL A ON A.ID = P.ID
                                  WHERE P.ID = :ID)",
                               {{"ID", ChainArticleID}});
    const QString Rule = "\r\n--------------------\r\n";
    QString Text;
    for (int Slot = 1; Slot <= 5 && !Row->IsEmpty(); ++Slot) {
        const auto Term = [&](const QString& Name) {
            return Row->Field((Store == dkNZOK ? "NZOK_" : "") + Name + QString::number(Slot));
        };
        const QString Gift = Row->Field(QString("REBATE_ARTICLE_NAME%1").arg(Slot)).AsString().trimmed();
        if (Term("QUANTITY").AsInteger() > 0)
            Text += Format("Акция %d:" + Rule +
                               "Количество: %d\r\nОтстъпка   : %.2f %%\r\nБр. рабат   : %d%s" + Rule,
                           {Slot, Term("QUANTITY").AsInteger(), Term("PERCENT_DISCOUNT").AsFloat(),
                            Term("REBATE_DISCOUNT").AsInteger(), Gift.isEmpty() ? Gift : " - " + Gift});
    }
    return Text.isEmpty() ? Text : "АКЦИИ ЗА " + Row->Field("NAME").AsString() + Rule + Text;
}
