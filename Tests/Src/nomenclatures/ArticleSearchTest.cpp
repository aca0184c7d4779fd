#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/lookups/NameSearch.h"
#include "Tests/Support/OpenPharmacy.h"

namespace {

class ArticleSearch : public TOpenPharmacyTest {
protected:
    ArticleSearch()
    {
        Change(R"(UPDATE ARTICLE
                  SET BARCODE1 = '380123', BARCODE2 = 'AB-77', CYR_NAME = 'Тест О''Хара', NAME = 'Test O''Hara'
                  WHERE ID = 5)");
        Change(R"(INSERT INTO ARTICLE_BARCODE (ID, ARTICLE_ID, BARCODE)
                  VALUES (NEXT VALUE FOR ARTICLE_BARCODE_ID, 5, '12345678901234567890'))");
        Change(R"(UPDATE OR INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, IS_ACTIVE, PRESCRIPTION_TYPE_ID)
                  VALUES (5, 'TV123', 'T', 8))");
    }

    static void Add(int ID, const QString& Name, const QString& CyrillicName, const QString& IsSalable = "T")
    {
        Change(R"(INSERT INTO ARTICLE (ID, NAME, CYR_NAME, IS_SALABLE)
                  VALUES (:ID, :NAME, :CYR_NAME, :IS_SALABLE))",
               {{"ID", ID}, {"NAME", Name}, {"CYR_NAME", CyrillicName}, {"IS_SALABLE", IsSalable}});
    }
};

} // namespace

TEST_F(ArticleSearch, ReadsATypedTextAsNumberBarcodeCodeOrName)
{
    const std::pair<QString, int> Cases[] = {
        {"5", 5},
        {" 5 ", 5},
        {"-5", -1},
        {"380123", 5}, // too short for an article's number
        {"-380123", 5},
        {"AB-77", 5},
        {"12345678901234567890", 5},
        {"123456789012345678901234", 5}, // barcodes have at most 20 characters
        {"tv123", 5},
        {"тест о'хара", 5},
        {"TEST O'HARA", 5},
        {"тест", -1},
        {"", -1},
        {"-", -1},
        {QString("ж").repeated(500), -1},
    };
    for (const auto& [Text, ID] : Cases)
        EXPECT_EQ(FindArticleIDByText(Text), ID) << Text.toStdString();
}

TEST_F(ArticleSearch, KeepsToItsConditions)
{
    const auto Finds = [](const TArticleConditions& Of) { return FindArticleIDByText("AB-77", Of) == 5; };
    EXPECT_TRUE(Finds({.NZOKOnly = true, .ForOrders = true, .Drugs = EDrugs::NotControlled}));
    EXPECT_TRUE(Finds({.VeteranMarker = "V"}));
    EXPECT_FALSE(Finds({.VeteranMarker = "I"}));
    EXPECT_FALSE(Finds({.Drugs = EDrugs::Controlled}));
    EXPECT_FALSE(Finds({.Groups = {-7}}));
    EXPECT_TRUE(Finds({.Groups = {TArticleConditions::AllGroups}}));

    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE ID = 5");
    EXPECT_FALSE(Finds({.NZOKOnly = true, .ActiveNZOKData = true}));
    Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, BLOCK_ORDERS_AND_DELS) VALUES (5, 'T')");
    EXPECT_TRUE(Finds({}));
    EXPECT_FALSE(Finds({.ForOrders = true}));
    Change("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID = 5");
    EXPECT_FALSE(Finds({}));
    EXPECT_EQ(FindArticleIDAndSalableByText("5").ID, 5);
    EXPECT_FALSE(FindArticleIDAndSalableByText("5").IsSalable);
}

// A scan doesn't find articles that are no longer sold, but their barcode can move to another one.
TEST_F(ArticleSearch, ABarcodeMovesFromWhereverItStands)
{
    Change("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID = 5");
    for (const char* Barcode : {"380123", "AB-77", "12345678901234567890"}) {
        MoveBarcode(Barcode, 6);
        EXPECT_EQ(FindArticleIDByBarcode(Barcode), 6) << Barcode;
    }
    Change("UPDATE ARTICLE SET BARCODE1 = '3801234567891' WHERE ID = 5");
    MoveBarcode("03801234567891", 6); // as the pack's square code gives it
    EXPECT_EQ(FindArticleIDByBarcode("3801234567891"), 6);
}

TEST_F(ArticleSearch, WarnsOfSimilarNamesThatAreSold)
{
    EXPECT_EQ(FindSimilarArticleNames("", "  "), "");
    EXPECT_EQ(FindSimilarArticleNames("Zzq", "Ъъщ"), "");
    Add(9001, "Zorvex forte 20", "Зорвекс форте 20");
    Add(9002, "Zorvex forte 40", "Зорвекс форте 40", "F");
    Add(9003, "O'Zorvex", "О'Зорвекс");
    EXPECT_EQ(FindSimilarArticleNames("", "зорвекс форте 80"),
              "Стоки с подобни имена: \r\nКод \t Наименование (Кир.) \r\n9001 \t Зорвекс форте 20\r\n");
    EXPECT_TRUE(FindSimilarArticleNames("o'zorvex", "").contains("9003"));
    for (int ID = 9010; ID < 9021; ++ID)
        Add(ID, "Zorvex forte", "Зорвекс форте " + QString::number(ID));
    const QStringList Lines = FindSimilarArticleNames("", "Зорвекс форте").split("\r\n", Qt::SkipEmptyParts);
    EXPECT_EQ(Lines.size(), 2 + 11 + 1);
    EXPECT_EQ(Lines.last(), "и други...");
}

TEST_F(ArticleSearch, SupplierNamesAreReadWithoutAbbreviations)
{
    const auto Patterns = [](const QString& Text) {
        QStringList Result;
        for (const auto& [Name, Value] : BuildSupplierNameSearchCondition({{"NAME", Text}}).Params)
            Result += Value.toString();
        return Result;
    };
    EXPECT_EQ(Patterns("analgin tabl 500"), QStringList({"%ANALGIN%%", "%ANALGIN%%500%"}));
    EXPECT_EQ(Patterns("аналгин 500 мг х 20"), QStringList({"%АНАЛГИН%500%", "%АНАЛГИН%500%МГ%Х%20%"}));
    EXPECT_EQ(Patterns("B 12"), QStringList("%B%12%"));
    EXPECT_EQ(Patterns("табл. аналгин"), QStringList("%%АНАЛГИН%"))
        << "an abbreviation alone would fit everything";
    EXPECT_EQ(Patterns(" табл. "), QStringList());
    EXPECT_THROW(ReplaceAllPairs("а", {"а", "б"}, {"в"}), EAssertion);
}
