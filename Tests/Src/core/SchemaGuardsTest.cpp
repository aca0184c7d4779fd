#include "Platform/db/DatabaseError.h"
#include "Platform/db/Statement.h"
#include "Tests/Support/Pharmacy.h"

namespace {

// What the database refuses, whatever program writes to it. The changed value is the only fault of each row.
class SchemaGuards : public TPharmacyTest {
protected:
    using TValues = QMap<QString, QString>; // values as SQL, by columns
    enum EAnswer { Taken = 0, NotValid = -625, FailedCheck = -297, NoParent = -530, Twice = -803 };

    int AnswerTo(const QString& Table, const QList<TValues>& Rows)
    {
        const auto KeepNothing = qScopeGuard([this] { Pharmacy.Transaction().Rollback(); });
        try {
            for (const TValues& Row : Rows)
                Insert(Table, Row);
            return Taken;
        } catch (const EDatabaseError& Error) {
            return Error.SqlCode();
        }
    }

    void ExpectRefused(const QList<std::pair<QString, QString>>& Columns, const QString& Value, EAnswer Why)
    {
        for (const auto& [Table, Names] : Columns) {
            EXPECT_EQ(AnswerTo(Table, {TValues()}), Taken) << qPrintable(Table);
            for (const QString& Name : Names.split(' '))
                EXPECT_EQ(AnswerTo(Table, {TValues{{Name, Value}}}), Why) << qPrintable(Table + '.' + Name);
        }
    }

private:
    // Inserts the row, with values for the other required columns and with the rows that it refers to.
    void Insert(const QString& Table, TValues Row)
    {
        const QString Key = "900001";
        QList<QStringList> Demanded;
        ForEachRow(
            Pharmacy.Transaction(), R"(
            SELECT TRIM(C.RDB$FIELD_NAME), IIF(F.RDB$FIELD_TYPE IN (12, 35), 'CURRENT_DATE', '1'),
                   (SELECT TRIM(P.RDB$RELATION_NAME)
                    FROM RDB$INDICES I
                    JOIN RDB$INDEX_SEGMENTS S ON S.RDB$INDEX_NAME = I.RDB$INDEX_NAME
                    JOIN RDB$INDICES P ON P.RDB$INDEX_NAME = I.RDB$FOREIGN_KEY
                    WHERE I.RDB$RELATION_NAME = C.RDB$RELATION_NAME AND S.RDB$FIELD_NAME = C.RDB$FIELD_NAME)
            FROM RDB$RELATION_FIELDS C
            JOIN RDB$FIELDS F ON F.RDB$FIELD_NAME = C.RDB$FIELD_SOURCE
            WHERE C.RDB$RELATION_NAME = :NAME AND C.RDB$NULL_FLAG = 1 AND C.RDB$DEFAULT_SOURCE IS NULL)",
            {{"NAME", Table}}, [&](const TStatement& Each) {
                Demanded += {Each.Value(0).toString(), Each.Value(1).toString(), Each.Value(2).toString()};
            });
        for (const QStringList& Column : Demanded) {
            const QString &Name = Column[0], &Filler = Column[1], &Parent = Column[2];
            if (!Parent.isEmpty() && RowsOf(Parent + " WHERE ID = " + Key) == 0)
                Insert(Parent, {});
            if (!Row.contains(Name))
                Row[Name] = Name == "ID" || !Parent.isEmpty() ? Key : Filler;
        }
        Execute(Pharmacy.Transaction(),
                Row.isEmpty() ? "INSERT INTO " + Table + " DEFAULT VALUES"
                              : QString("INSERT INTO %1 (%2) VALUES (%3)")
                                    .arg(Table, Row.keys().join(", "), Row.values().join(", ")));
    }
};

} // namespace

TEST_F(SchemaGuards, LinesHaveTheirParentsQuantitiesAndPrices)
{
    ExpectRefused(
        {
            {"MEASURE", "ARTICLE_ID FACTOR"},
            {"PARCEL", "ARTICLE_ID"},
            {"DELIVERY", "SUPPLIER_ID"},
            {"DELIVERY_ITEM", "DELIVERY_ID PARCEL_ID QUANTITY QUANTITY_LEFT BUY_PRICE SALE_PRICE"},
            {"Z_AUTOGEN_DELIVERY_ITEM",
             "Z_AUTOGEN_DELIVERY_ID DELIVERY_ITEM_ID QUANTITY BUY_PRICE SALE_PRICE"},
            {"SALE_PRICE_COR_ITEM",
             "SALE_PRICE_COR_ID DELIVERY_ITEM_ID QUANTITY_LEFT OLD_SALE_PRICE NEW_SALE_PRICE"},
            {"SALE_ITEM", "SALE_ID ARTICLE_ID DELIVERY_ITEM_ID GIVEN_QUANTITY UNIT_SALE_PRICE"},
            {"PRESCRIPTION_ITEM", "PRESCRIBED_QUANTITY UNIT_REIMBURSATION_PRICE"},
            {"VET_PRESCR_ITEM", "PRESCRIBED_QUANTITY UNIT_REIMBURSATION_PRICE"},
            {"SALE_COR_ITEM", "SALE_COR_ID SALE_ITEM_ID"},
            {"N18_VOID_SALE_ITEM", "N18_VOID_SALE_ID QUANTITY UNIT_SALE_PRICE"},
            {"ACC_DOCUMENT_ITEM", "ACC_DOCUMENT_ID ITEM_QUANTITY ITEM_PRICE"},
            {"INV_COR_ITEM", "INV_COR_ID DELIVERY_ITEM_ID QUANTITY"},
            {"STORE_TRANSFER_ITEM", "STORE_TRANSFER_ID"},
            {"INVENTORY_TEMP", "PARCEL_ID SUPPLIER_ID BUY_PRICE SALE_PRICE QUANTITY_DELTA"},
            {"INVENTORIZED_ITEMS", "INV_COR_ID ARTICLE_ID"},
            {"INVENTORY_FULL_INFO", "ARTICLE_ID QUANTITY_LEFT QUANTITY_FOUND BUY_PRICE SALE_PRICE"},
            {"DELIVERY_ORDER_ITEM",
             "DELIVERY_ORDER_ID ARTICLE_ID QUANTITY_EXIST QUANTITY_ORDERED BUY_PRICE_STAT"},
            {"WS_ORDER_ITEM", "WS_ORDER_ID QUANTITY SUPPLIER_PRICE"},
        },
        "NULL", NotValid);
}

TEST_F(SchemaGuards, NothingNamesAnArticleSupplierOrProducerThatIsNotThere)
{
    ExpectRefused(
        {
            {"SUPPLIER_ADD", "ID"},
            {"ARTICLE", "GROUP_ID PRODUCER_ID"},
            {"ARTICLE_NZOK", "ID"},
            {"ARTICLE_INFO", "ID"},
            {"ARTICLE_IAL_INFO", "ID"},
            {"MEASURE", "ARTICLE_ID"},
            {"BLOCKED_DSALE_MEASURE", "ARTICLE_ID"},
            {"SUPPLIER_AUTO_DEL_MEASURE", "ARTICLE_ID SUPPLIER_ID"},
            {"ARTICLE_BARCODE", "ARTICLE_ID"},
            {"SUPPLIER_CODE", "ARTICLE_ID SUPPLIER_ID"},
            {"SUBSTITUDE_ARTICLE", "ARTICLE_ID SUBSTITUDE_ARTICLE_ID"},
            {"ARTICLE_PREF_SUPPLIER", "ARTICLE_ID SUPPLIER_ID"},
            {"ARTICLE_PROMOTIONS", "ARTICLE_ID"},
            {"ARTICLE_REPEAT_PROM", "ID"},
            {"ARTICLE_CENTRAL_LOCK", "ID"},
            {"CUST_GROUP_ARTICLE", "ARTICLE_ID"},
            {"DELIVERY", "SUPPLIER_ID"},
            {"PARCEL", "ARTICLE_ID"},
            {"SUPPLIER_INV_COR", "SUPPLIER_ID"},
            {"PRODUCER_COMPENSATION", "PRODUCER_ID"},
            {"ARTICLE_SUPPLIER", "SUPPLIER_ID"},
            {"SUPPLIER_PRICELIST_FORMATS", "ID"},
            {"SALE_ITEM", "ARTICLE_ID"},
            {"INVENTORY_TEMP", "SUPPLIER_ID"},
            {"INVENTORY_CHECK", "ARTICLE_ID"},
            {"INVENTORIZED_ITEMS", "ARTICLE_ID"},
            {"CONSIGN_REPORT", "SUPPLIER_ID"},
            {"DENIAL", "ARTICLE_ID"},
            {"DELIVERY_ORDER", "SUPPLIER_ID"},
            {"DELIVERY_ORDER_ITEM", "ARTICLE_ID"},
            {"WS_ORDER_SETTINGS", "SUPPLIER_ID"},
            {"WS_ORDER_CO_SETTINGS", "SUPPLIER_ID"},
            {"WS_ORDER", "SUPPLIER_ID"},
            {"WS_ORDER_ITEM", "ARTICLE_ID"},
            {"SUPPLIER_ARTICLE", "SUPPLIER_ID"},
            {"IMPORT_SUPPLIER_CODE", "SUPPLIER_ID"},
            {"PFIZER_ARTS_NEW", "ARTICLE_ID"},
            {"MERZ_ARTS_NEW", "ARTICLE_ID"},
            {"ARTICLE_PRODUCER_PROMO", "ARTICLE_ID"},
            {"SESPA_CODE", "ARTICLE_ID"},
        },
        "999999", NoParent);
}

TEST_F(SchemaGuards, CodesAndNumbersAreGivenOnce)
{
    const std::pair<QString, TValues> Cases[] = {
        {"ARTICLE", {{"BARCODE1", "'3800000000017'"}}},
        {"ARTICLE", {{"BARCODE2", "'3800000000017'"}}},
        {"ARTICLE_BARCODE", {{"BARCODE", "'3800000000017'"}}},
        {"DELIVERY", {{"DOCUMENT_NO", "777777"}, {"DEL_TYPE_ID", "1"}}},
        {"SALE", {{"ENTRY_KEY", "777777"}}},
        {"SALE_COR", {{"DOCUMENT_NO", "777777"}}},
        {"SALE_PRICE_COR", {{"DOCUMENT_NO", "777777"}}},
        {"SUPPLIER_INV_COR", {{"DOCUMENT_NO", "777777"}}},
        {"PRODUCER_COMPENSATION", {{"DOCUMENT_NO", "777777"}}},
        {"N18_VOID_SALE", {{"UNP", "'DT000001-0001-0777777'"}}},
        {"INV_COR", {{"DOCUMENT_NO", "777777"}, {"DOCUMENT_TYPE_ID", "3"}}},
    };
    const auto Twins = [](const TValues& First) {
        TValues Second = First;
        Second["ID"] = "900002";
        return QList{First, Second};
    };
    for (const auto& [Table, Row] : Cases) {
        EXPECT_EQ(AnswerTo(Table, {Row}), Taken) << qPrintable(Table);
        EXPECT_EQ(AnswerTo(Table, Twins(Row)), Twice) << qPrintable(Table + '.' + Row.firstKey());
    }
    EXPECT_EQ(AnswerTo("ARTICLE", Twins({{"BARCODE1", "''"}, {"BARCODE2", "''"}})), Taken);
    const QString FundCode = There("SELECT MAX(NZOK_CODE) FROM ARTICLE_NZOK").toString();
    EXPECT_EQ(AnswerTo("ARTICLE_NZOK", {TValues{{"NZOK_CODE", '\'' + FundCode + '\''}}}), Twice);
}

TEST_F(SchemaGuards, LotsMeasuresAndFlagsKeepTheirRange)
{
    const std::tuple<QString, TValues, EAnswer> Cases[] = {
        {"DELIVERY_ITEM", {{"QUANTITY", "5"}, {"QUANTITY_LEFT", "-1"}}, FailedCheck},
        {"DELIVERY_ITEM", {{"QUANTITY", "-5"}, {"QUANTITY_LEFT", "-5"}}, Taken}, // opening stock
        {"DELIVERY_ITEM", {{"QUANTITY", "-5"}, {"QUANTITY_LEFT", "-6"}}, FailedCheck},
        {"MEASURE", {{"FACTOR", "0"}}, FailedCheck},
        {"PARCEL", {{"IS_BLOCKED", "'Y'"}}, NotValid},
    };
    for (const auto& [Table, Row, Answer] : Cases)
        EXPECT_EQ(AnswerTo(Table, {Row}), Answer) << qPrintable(Table + ' ' + Row.values().join(' '));
}
