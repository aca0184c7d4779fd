#include "Platform/grid/Grid.h"
#include "Platform/grid/GridFilter.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleOffers.h"
#include "Src/nomenclatures/lookups/CatalogueLookups.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/nomenclatures/lookups/SupplierLookups.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"

#include <QTest>

namespace {

class Lookups : public TPharmacyTest {
protected:
    // What a lookup shows: its columns' titles and the values of one column.
    struct TSeen {
        QString Caption;
        QStringList Titles;
        QStringList Names;
    };

    // Opens the lookup, reads it, and takes the first row if there is one.
    template <typename TSelect>
    TSeen Open(TSelect Select, const QString& Field = "NAME")
    {
        TSeen Seen;
        Answers.Do([&](TForm& Form) {
            TGrid& Grid = *Find<TGrid>(Form, "dgrRecords");
            TDataSet& Rows = *Grid.DataSet();
            Seen.Caption = Form.windowTitle();
            for (const TGridColumn& Column : Grid.Columns())
                Seen.Titles += Column.Title;
            for (int Row = 0, End = Rows.RowCount(); Row < End; ++Row)
                Seen.Names += Rows.Value(Row, Field).toString();
            Rows.First();
            QTest::keyClick(Form.focusWidget(), Rows.IsEmpty() ? Qt::Key_Escape : Qt::Key_Return);
        });
        Select();
        return Seen;
    }

    static int Count(const QString& Sql) { return GetQueryValue(Sql).toInt(); }
};

} // namespace

TEST_F(Lookups, ArticlesAreOfferedByTheirConditions)
{
    int ID = 0;
    const TSeen All = Open([&] { EXPECT_TRUE(SelectArticle(ID)); });
    EXPECT_EQ(All.Caption, "Стоки");
    EXPECT_EQ(All.Titles, QStringList({"Код", "Наименование", "НЗОК код"}));
    EXPECT_EQ(All.Names.size(), Count("SELECT COUNT(*) FROM ARTICLE WHERE IS_SALABLE = 'T'"));
    EXPECT_EQ(GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID", {{"ID", ID}}), All.Names.first());

    const TSeen Fund = Open([&] { SelectArticle(ID, {.NZOKOnly = true}, {.Barcodes = true}); });
    EXPECT_EQ(Fund.Titles.mid(3), QStringList({"Баркод 1", "Баркод 2"}));
    EXPECT_EQ(Fund.Names.size(), Count(R"(SELECT COUNT(*)
                                          FROM ARTICLE A
                                          INNER JOIN ARTICLE_NZOK N ON N.ID = A.ID
                                          WHERE A.IS_SALABLE = 'T')"));

    const int Controlled = Count("SELECT COUNT(*) FROM ARTICLE WHERE IS_DRUG = 'T'");
    ASSERT_GT(Controlled, 0);
    EXPECT_EQ(Open([&] { SelectArticle(ID, {.Drugs = EDrugs::Controlled}); }).Names.size(), Controlled);
    EXPECT_EQ(Open([&] { SelectArticleExtended(ID, "парацетамол"); }, "GENERICA").Names.size(),
              Count("SELECT COUNT(*) FROM ARTICLE WHERE GENERICA CONTAINING 'парацетамол'"));
    EXPECT_GT(Open([&] { SelectArticleExtended(ID, "Парацетамол таблети 500МГ Х20"); }).Names.size(), 0);
}

TEST_F(Lookups, TheCounterSeesWhatIsLeft)
{
    // An article with 20 tablets in a pack and 2 blisters. It has 45 tablets, 5 of them held back.
    const int ID = Count(
        R"(SELECT FIRST 1 ARTICLE_ID
           FROM MEASURE
           WHERE FACTOR = 20 AND IS_ATOMIC = 'T' AND ARTICLE_ID IN (SELECT ARTICLE_ID
             FROM MEASURE WHERE FACTOR = 2))");
    const TParams Article{{"ID", ID}};
    LeaveInLots(0, "ARTICLEID = :ID", Article);
    const int Lot = GetQueryValue(R"(SELECT FIRST 1 DI.ID
                                     FROM DELIVERY_ITEM DI
                                     INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                                     WHERE DI.ARTICLEID = :ID AND D.DEL_TYPE_ID = 1)",
                                  Article)
                        .toInt();
    const QString Name = GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID", Article).toString();
    int Chosen = ID;
    const auto Offers = [&](const TArticlesShown& Shown, const QString& Field = "NAME") {
        return Open([&] { SelectDirectSaleArticleFull(Chosen, EDrugs::All, Shown); }, Field).Names;
    };
    EXPECT_EQ(Offers({.Search = Name}), QStringList());
    EXPECT_EQ(SelectDirectSaleArticleFull(Chosen, EDrugs::All, {.Search = Name, .Quiet = true}).Outcome(),
              ELookupOutcome::NothingFound);
    EXPECT_EQ(Offers({.Search = Name, .DeliveredToo = true}), QStringList(Name));

    LeaveInLots(45, "ID = :ID", {{"ID", Lot}});
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'F' WHERE ID = :ID", {{"ID", Lot}});
    EXPECT_EQ(Offers({.Search = Name}, "PACKS"), QStringList("2.25"));
    EXPECT_EQ(Offers({.Search = Name, .MeasureQuantities = true}, "QUANTITY"), QStringList("2/0/5"));
    for (const auto& [Store, Offered] : {std::pair(0, 1), {1, 1}, {2, 0}})
        EXPECT_EQ(Open([&, Store = Store] { SelectStockArticle(Chosen, Store, true); }).Names.count(Name),
                  Offered)
            << Store;
    EXPECT_EQ(Open([&] { SelectExpiringArticle(Chosen); }).Names.count(Name), 1);

    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID", {{"ID", Lot}});
    EXPECT_EQ(Offers({.Search = Name}), QStringList());
}

TEST_F(Lookups, ATypedBeginningComesFirst)
{
    Change("UPDATE ARTICLE SET CYR_NAME = 'Аб зорвекс' WHERE ID = 5");
    Change("UPDATE ARTICLE SET CYR_NAME = 'Зорвекс' WHERE ID = 6");
    Change("UPDATE ARTICLE SET BARCODE1 = '99912345', CYR_NAME = 'Яя 999' WHERE ID = 7");
    int ID = -1;
    for (const auto& [Text, First] : {std::pair<QString, int>{"зорв", 6}, {"999", 7}, {"7", 7}, {"3", 3}}) { // all barcodes begin with a 3
        Answers.Do([&](TForm& Form) {
            TypeText(Form.focusWidget(), Text);
            const TGridFilter& Filter = Find<TGrid>(Form, "dgrRecords")->Filter();
            EXPECT_TRUE(QTest::qWaitFor([&] { return !Filter.IsWaiting(); }));
            QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        });
        EXPECT_TRUE(SelectArticle(ID, {}, {.Barcodes = true}));
        EXPECT_EQ(ID, First) << Text.toStdString();
    }
}

TEST_F(Lookups, EveryColumnSorts)
{
    int ID = -1;
    Answers.Do([&](TForm& Form) {
        TGrid& Grid = *Find<TGrid>(Form, "dgrRecords");
        for (const TGridColumn& Column : Grid.Columns()) {
            TDataSet& Rows = *Grid.DataSet();
            Grid.SortBy(Column.Field);
            const QVariant Least = Rows.Value(0, Column.Field),
                           Most = Rows.Value(Rows.RowCount() - 1, Column.Field);
            EXPECT_TRUE(Least != Most || Most.isNull()) << Column.Field.toStdString();
            Grid.SortBy(Column.Field + " desc");
            EXPECT_EQ(Rows.Value(0, Column.Field), Most) << Column.Field.toStdString();
        }
        Grid.SortBy("ID desc");
        EXPECT_EQ(Grid.DataSet()->Value(0, "ID").toInt(),
                  Count("SELECT MAX(ID) FROM ARTICLE WHERE IS_SALABLE = 'T'"));
        QTest::keyClick(Form.focusWidget(), Qt::Key_Escape);
    });
    SelectArticleExtended(ID, "");
}

TEST_F(Lookups, VeteransAreOfferedTheirOwnArticles)
{
    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE NZOK_CODE = 'JV102'");
    int ID = -1;
    EXPECT_EQ(
        Open([&] { SelectVeteranSaleArticle(ID, "V", EDrugs::All, {.DeliveredToo = true}); }, "NZOK_CODE")
            .Names,
        QStringList("BV101"));
    EXPECT_TRUE(Open([&] {
                    SelectVeteranSaleArticle(ID, "'", EDrugs::All, {.DeliveredToo = true});
                }).Names.isEmpty());
}

TEST_F(Lookups, OtherRecordsAnswerWhatTheirCallersNeed)
{
    std::optional<TPickedDoctor> Doctor;
    const TSeen Doctors = Open([&] { Doctor = SelectDoctor(); });
    EXPECT_EQ(Doctors.Caption, "Лекари / стоматолози...");
    ASSERT_TRUE(Doctor);
    EXPECT_EQ(Doctor->Name, Doctors.Names.first());
    EXPECT_FALSE(Doctor->UIN.isEmpty());

    Change("UPDATE APP_USER SET USER_UIN = NULL");
    Change(R"(UPDATE APP_USER
              SET USER_UIN = '1234567890'
              WHERE ID = (SELECT MIN(ID) FROM APP_USER WHERE NAME <> ''))");
    std::optional<TPickedPharmacist> Pharmacist;
    EXPECT_EQ(Open([&] { Pharmacist = SelectPharmacist(); }).Names.size(), 1);
    EXPECT_EQ(Pharmacist->UIN, "1234567890");

    int ID = -1;
    EXPECT_EQ(Open([&] { EXPECT_TRUE(SelectSupplier(ID)); }).Caption, "Доставчици");
    EXPECT_GT(ID, 0);
    EXPECT_EQ(Open([&] { EXPECT_TRUE(SelectShelf(ID)); }).Caption, "Рафтове");

    Change("DELETE FROM NHIS_CL009");
    Change("INSERT INTO NHIS_CL009 (KEY_DATA, DATA1) VALUES ('A''1', 'Едно')");
    QString Code;
    Open([&] { EXPECT_TRUE(SelectNHISArticleCode(Code)); }, "DATA1");
    EXPECT_EQ(Code, "A'1");

    Open([&] { SelectLoyaltyBonusArticle(ID); });
    Open([&] { ShowArticlePreferredSuppliers(); });
    Change(R"(INSERT INTO ARTICLE_PRODUCER_PROMO (ID, ARTICLE_ID, START_DATE, END_DATE, AMOUNT,
                TARGET_PACK_QUANTITY)
              VALUES (NEXT VALUE FOR ARTICLE_PRODUCER_PROMO_ID, 5, '2024-03-01', '2024-03-31', 0.5, 10))");
    EXPECT_EQ(Open([&] { SelectTargetActionArticle(ID, {2024, 3, 31}); }).Names.size(), 1);
    EXPECT_EQ(Open([&] { SelectTargetActionArticle(ID, {2024, 4, 1}); }).Names.size(), 0);
}

TEST_F(Lookups, SuppliersArticlesAndOrders)
{
    const int Supplier = Count("SELECT MIN(ID) FROM SUPPLIER");
    for (int ID = 1; const char* Name : {"Аналгин табл. 500", "Аналгин 500 х 20", "Витамин Ц"})
        Change(R"(INSERT INTO ARTICLE_SUPPLIER (ID, SUPPLIER_ID, SUPPLIER_CODE, NAME)
                  VALUES (:ID, :SUPPLIER, :CODE, :NAME))",
               {{"ID", 9000 + ID},
                {"SUPPLIER", Supplier},
                {"CODE", "C" + QString::number(ID++)},
                {"NAME", Name}});
    QString Code;
    const TSeen Alike =
        Open([&] { SelectSupplierArticle(Code, {.SupplierID = Supplier, .Name = "аналгин табл 500"}); });
    EXPECT_EQ(Alike.Names.size(), 2);
    EXPECT_TRUE(Alike.Caption.startsWith("Стоки - "));
    EXPECT_EQ(Code, "C1");
    Open([&] { SelectSupplierArticle(Code, {.SupplierID = Supplier, .IsChainList = true}); });

    Change(
        "INSERT INTO DELIVERY_ORDER (ID, DOCUMENT_NO, ORDER_TYPE_ID, SUPPLIER_ID) VALUES (9001, 77, 1, :ID)",
        {{"ID", Supplier}});
    Change("INSERT INTO DELIVERY_ORDER_ITEM VALUES (9001, 9001, 5, 0, 1, 0)");
    int Order = 0;
    EXPECT_EQ(Open([&] { SelectSupplierOrder(Supplier, Order); }, "ITEMS_COUNT").Names.last(), "1");
    EXPECT_GT(Order, 0);
}

TEST_F(Lookups, CataloguesAnswerAlikeWithTheOwnArticlesGroup)
{
    Change("DELETE FROM ARTICLE_ORVEL");
    Change("DELETE FROM SUPPLIER_ARTICLE");
    for (const char* Values : {"(71, 'Аспирин', NULL, 1, 2)", "(72, 'Бета', 'AB123', 3, 4)"})
        Change(QString("INSERT INTO ARTICLE_ORVEL (ID, NAME, NZOK_CODE, PRICE, NZOK_PRICE) VALUES ") +
               Values);
    Change(R"(INSERT INTO SUPPLIER_ARTICLE (ID, SUPPLIER_ID, SUPPLIER_ARTICLE_ID, NAME, NZOK_CODE,
                NZOK_SALE_PRICE_WITH_DISCOUNT)
              VALUES (1, 1, '72', 'Бета', 'AB123', 5))");
    Change("DELETE FROM SUPPLIER_CODE WHERE SUPPLIER_ID = 1");
    Change(
        "INSERT INTO SUPPLIER_CODE (ID, ARTICLE_ID, SUPPLIER_ID, SUPPLIER_CODE) VALUES (9001, 5, 1, '72')");
    const QVariant Group = GetQueryValue(
        "SELECT G.NAME FROM ARTICLE A INNER JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID WHERE A.ID = 5");

    TPickedRow Row(ELookupOutcome::Cancelled);
    EXPECT_EQ(Open([&] { Row = SelectOrvelArticle(dkFreeSale); }).Names, QStringList({"Аспирин", "Бета"}));
    EXPECT_EQ(Row["PRICE"].value<Currency>(), Currency(1));
    EXPECT_EQ(Open([&] { Row = SelectOrvelArticleWithGroup(1, dkNZOK); }).Names, QStringList("Бета"));
    EXPECT_EQ(Row["PRICE"].value<Currency>(), Currency(4));
    EXPECT_EQ(Row["GROUP_NAME"], Group);
    Open([&] { Row = SelectSupplierArticleWithGroup(1, dkNZOK); });
    EXPECT_EQ(Row["CODE"], "72");
    EXPECT_EQ(Row["PRICE"].value<Currency>(), Currency(5));
    EXPECT_EQ(Row["GROUP_NAME"], Group);

    Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, BLOCK_ORDERS_AND_DELS) VALUES (5, 'T')");
    EXPECT_TRUE(Open([&] { SelectOrvelArticleWithGroup(1, dkNZOK); }).Names.isEmpty());
}
