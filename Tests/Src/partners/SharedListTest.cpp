#include "Src/partners/shared-list/SharedLists.h"

#include "Src/partners/Partners.h"
#include "Src/partners/shared-list/LocalRecords.h"
#include "Src/partners/shared-list/OwnData.h"
#include "Tests/Peers/partners/SharedListFixture.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <gmock/gmock-matchers.h>

using testing::HasSubstr;

namespace {

class SharedList : public TOpenPharmacyTest {
protected:
    SharedList()
    {
        for (const char* Table : {"UPL_PRODUCT", "UPL_MANUFACTURER", "UPL_SUPPLIER", "UPL_MAPPING"})
            Change(QString("DELETE FROM ") + Table);
        Change("UPDATE ARTICLE_INFO SET UPC = NULL");
    }

    // A product as the server sends it. More has further elements, or attributes such as Barcode1=380.
    static QString Product(const QString& UPC, const QString& Name, const QStringList& More = {})
    {
        QString Keys;
        for (const QString& Key : More)
            Keys +=
                QString(R"(<key name="%1" data="%2" />)").arg(Key.section('=', 0, 0), Key.section('=', 1));
        return "<product><upc>" + UPC + "</upc><keys>" + Keys + "</keys><name>" + Name +
               "</name><manufacturer_id>3</manufacturer_id><qty_in_package>x</qty_in_package>"
               "<is_active>1</is_active></product>";
    }

    void Publish(const QString& Operation, const QString& Entries)
    {
        Server.Look([&](TSharedListServer& It) {
            ++It.Lists[Operation].Version;
            It.Lists[Operation].Entries = Entries;
        });
    }

    QString BarcodeOf(int ArticleID)
    {
        return There("SELECT BARCODE1 FROM ARTICLE WHERE ID = " + QString::number(ArticleID)).toString();
    }

    TTestSharedList Server;
};

} // namespace

TEST_F(SharedList, IsTakenOverWithItsVersion)
{
    Publish("getProducts", Product("A1", "Аспирин &quot;Ко&quot; &amp; син",
                                   {"barcode1=380", "NHIFCode=CF110", "Colour=1"}) +
                               Product(" ", "без код") + Product("A2", "Друг"));
    UpdateSharedList(ESharedList::Products);
    Publish("getProducts", Product("A1", "Аспирин"));
    UpdateSharedList(ESharedList::Products);
    UpdateSharedList(ESharedList::Products); // brings nothing new
    EXPECT_EQ(
        There(
            "SELECT LIST(UPC || ' ' || NAME || ' ' || QUANTITY_IN_PACKAGE || IS_ACTIVE || IS_COLD_CHAIN, ';') "
            "FROM UPL_PRODUCT"),
        "A1 Аспирин 0TF;A2 Друг 0TF");
    EXPECT_EQ(Server.Look([](auto& It) { return It.Asked.join(' '); }),
              "getProducts/ getProducts/2 getProducts/3");
}

TEST_F(SharedList, MappingsGoWhenTheyAreNoLongerActive)
{
    const auto Mapping = [](const char* Code, int IsActive) {
        return QString("<mapping><upc>A1</upc><supplier_id>2</supplier_id><supplier_key>%1</supplier_key>"
                       "<is_active>%2</is_active></mapping>")
            .arg(Code)
            .arg(IsActive);
    };
    Publish("getMappings", Mapping("7", 1) + Mapping("8", 1));
    UpdateSharedList(ESharedList::Mappings);
    EXPECT_EQ(There("SELECT LIST(UPL_SUPPLIER_CODE) FROM UPL_MAPPING"), "8");
    Publish("getMappings", Mapping("8", 0) + Mapping("9", 0));
    UpdateSharedList(ESharedList::Mappings);
    EXPECT_EQ(RowsOf("UPL_MAPPING"), 0);
}

TEST_F(SharedList, ACodeChangeMovesTheLinksBeforeTheProductsCome)
{
    Publish("getProducts", Product("OLD", "Аспирин") + Product("GONE", "Друг"));
    UpdateSharedList(ESharedList::Products);
    LinkSharedProduct(1, "OLD");
    LinkSharedProduct(2, "GONE");
    Publish("getCodeChanges", "<code_change><prev_upc>OLD</prev_upc><new_upc>NEW</new_upc></code_change>"
                              "<code_change><prev_upc>GONE</prev_upc><new_upc></new_upc></code_change>"
                              "<code_change><prev_upc></prev_upc><new_upc>X</new_upc></code_change>");
    Publish("getProducts", Product("NEW", "Аспирин"));
    const std::unique_ptr<TForm> Products(NewUPLProductsForm());
    Products->show();
    RunAction(*Products, "acUpdate");
    EXPECT_EQ(There("SELECT LIST(ID || ':' || UPC) FROM ARTICLE_INFO WHERE UPC IS NOT NULL"), "1:NEW");
    EXPECT_EQ(There("SELECT LIST(UPC) FROM UPL_PRODUCT"), "NEW");
}

TEST_F(SharedList, ABadAnswerLeavesListAndVersion)
{
    Publish("getProducts", Product("A1", "Аспирин"));
    UpdateSharedList(ESharedList::Products);
    Publish("getProducts", Product("A2", "Друг") + Product("A3", "Трети"));
    const auto Update = [] { UpdateSharedList(ESharedList::Products); };
    Server.CutsLists = true;
    EXPECT_THAT(Update, testing::ThrowsMessage<EError>(HasSubstr("непълен")));
    Server.CutsLists = false;
    Server.Unavailable = 1;
    EXPECT_THAT(Update, testing::ThrowsMessage<EError>(HasSubstr("UPL-продукти :\r\nОпитайте по-късно")));
    EXPECT_EQ(There("SELECT LIST(UPC) FROM UPL_PRODUCT"), "A1");
    Update();
    EXPECT_EQ(RowsOf("UPL_PRODUCT"), 3);
    GeneralOptions->SetUPLPassword({});
    EXPECT_THAT(Update, testing::ThrowsMessage<EError>(HasSubstr("всички необходими настройки")));
}

TEST_F(SharedList, ArticlesAreMatchedWhereOneMeetsOne)
{
    const QString Code = There("SELECT FIRST 1 NZOK_CODE FROM ARTICLE_NZOK WHERE IS_ACTIVE = 'T'").toString();
    Publish("getProducts", Product("F", "По код на касата", {"NHIFCode=" + Code}) +
                               Product("B", "По баркод", {"Barcode2=" + BarcodeOf(1)}) +
                               Product("C", "Един баркод", {"Barcode1=" + BarcodeOf(2)}) +
                               Product("D", "на две", {"Barcode1=" + BarcodeOf(2)}));
    UpdateSharedList(ESharedList::Products);
    EXPECT_EQ(MatchSharedProducts(), 2);
    EXPECT_EQ(
        There("SELECT LIST(UPC) FROM (SELECT UPC FROM ARTICLE_INFO WHERE UPC IS NOT NULL ORDER BY UPC)"),
        "B,F");
    EXPECT_EQ(MatchSharedProducts(), 0);
}

TEST_F(SharedList, TheWindowLinksAnArticleAndAsksForAMissingOne)
{
    Publish("getProducts", Product("A1", "ТЕРВАДОЛ 500МГ") + Product("A2", "Друг"));
    UpdateSharedList(ESharedList::Products);
    const std::unique_ptr<TForm> Links(NewUPLLocalMappingsForm());
    Links->show();
    TDataSet& Rows = GridRows(*Links);
    ASSERT_TRUE(Rows.Locate("LOCAL_ARTICLE_ID", 1));
    Answers.Do([](TForm& Lookup) {
        EXPECT_EQ(GridRows(Lookup).RowCount(), 1) << "only what has a similar name";
        Lookup.CloseWith(mrOk);
    });
    RunAction(*Links, "acMappingSimilarName");
    EXPECT_EQ(Rows["UPC"].AsString(), "A1");
    Answers.Click("Yes");
    RunAction(*Links, "acDeleteMapping");
    EXPECT_EQ(Rows["UPC"].AsString(), "");

    const auto Ask = [&] {
        Answers.Do(Entering("Нов & хубав"));
        Answers.Click("OK");
        RunAction(*Links, "acNewArticleRequest");
        return Answers.Last();
    };
    EXPECT_THAT(Ask(), HasSubstr("Номер на заявката: 41"));
    EXPECT_THAT(Server.Look([](auto& It) { return It.Received["request"].join(';').toStdString(); }),
                HasSubstr("|Нов & хубав|"));
    Server.Look([](auto& It) { It.Refusal = "Има я"; });
    EXPECT_THAT(Ask(), HasSubstr("Причина: Има я"));
}

TEST_F(SharedList, WhatIsMissingHereIsMadeFromIt)
{
    Publish("getManufacturers",
            "<manufacturer><id>3</id><name>Новатера</name><is_active>1</is_active></manufacturer>");
    Publish(
        "getSuppliers",
        R"(<supplier><id>9</id><name>Х</name><keys><key name="EIK" data="999900123"/></keys></supplier>)");
    Publish("getProducts",
            Product("N1", "Новаторенда", {"Barcode1=" + BarcodeOf(1), "Barcode2=3800000000012"}));
    Publish("getMappings",
            "<mapping><upc>N1</upc><supplier_id>9</supplier_id><supplier_key>S-77</supplier_key>"
            "<is_active>1</is_active></mapping>");
    for (const ESharedList List :
         {ESharedList::Manufacturers, ESharedList::Suppliers, ESharedList::Products, ESharedList::Mappings})
        UpdateSharedList(List);
    EXPECT_EQ(AddSharedProducers(), 1);
    EXPECT_EQ(AddSharedArticles(), 1);
    EXPECT_EQ(AddSharedSupplierCodes(), 1);
    EXPECT_EQ(AddSharedArticles() + AddSharedProducers() + AddSharedSupplierCodes(), 0);
    EXPECT_EQ(
        There(
            R"(SELECT A.CYR_NAME || ' ' || COALESCE(A.BARCODE1, '') || ' ' || A.BARCODE2 || ' ' || R.NAME || ' ' || C.SUPPLIER_CODE
               FROM ARTICLE_INFO I JOIN ARTICLE A ON A.ID = I.ID JOIN PRODUCER R ON R.ID = A.PRODUCER_ID
               JOIN SUPPLIER_CODE C ON C.ARTICLE_ID = A.ID AND C.SUPPLIER_ID = 3
               WHERE I.UPC = 'N1')"),
        "Новаторенда  3800000000012 Новатера S-77");
}

TEST_F(SharedList, InAChainTheServerIsAskedForThemAndNoTillWaits)
{
    General.WorkingMode.SetUseVirelan(true);
    Publish("getManufacturers",
            "<manufacturer><id>3</id><name>Новатера</name><is_active>1</is_active></manufacturer>");
    Publish("getProducts", Product("N1", "Новаторенда") + Product("N2", "Новаторенда"));
    for (const ESharedList List : {ESharedList::Manufacturers, ESharedList::Products})
        UpdateSharedList(List);
    const auto MakeAll = [this] {
        Answers.Click("OK");
        const int Made = AddSharedArticles();
        return std::pair(Made, Answers.Last());
    };
    EXPECT_THAT(MakeAll(), testing::Pair(1, HasSubstr("Новаторенда: ")));
    EXPECT_THAT(MakeAll(), testing::Pair(0, HasSubstr("Новаторенда: ")));
    EXPECT_EQ(AddSharedProducers(), 1);
    Answers.Click("OK");
    EXPECT_EQ(AddSharedProducers(), 0) << "it has been asked for";
}

TEST_F(SharedList, NewArticlesWaitForNoTill)
{
    Publish("getProducts", Product("N1", "Новаторенда"));
    UpdateSharedList(ESharedList::Products);
    CallProcedure(Pharmacy.Transaction(), "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", lkSales}});
    Pharmacy.Transaction().Commit();
    EXPECT_EQ(AddSharedArticles(), 1);
}

TEST_F(SharedList, NoArticleIsMadeOfAProductLinkedMeanwhile)
{
    Publish("getProducts", Product("N1", There("SELECT CYR_NAME FROM ARTICLE WHERE ID = 1").toString()));
    UpdateSharedList(ESharedList::Products);
    const int Before = RowsOf("ARTICLE");
    Answers.Do([](TForm& Question) { // asks about the name, while another workstation links the product
        Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, UPC) VALUES (1, 'N1') MATCHING (ID)");
        Question.CloseWith(mrYes);
    });
    EXPECT_EQ(AddSharedArticles(), 0);
    EXPECT_EQ(RowsOf("ARTICLE"), Before);
}

TEST_F(SharedList, ThePharmacySendsItsOwnRecords)
{
    LinkSharedProduct(1, "A1");
    SendOwnNomenclature();
    const auto Received = Server.Look([](auto& It) { return It.Received; });
    EXPECT_EQ(Received["product"].size(), RowsOf("ARTICLE"));
    EXPECT_EQ(Received["manufacturer"].size(), RowsOf("PRODUCER"));
    EXPECT_EQ(Received["supplier"].size(), RowsOf("SUPPLIER"));
    EXPECT_TRUE(Received["product"].contains("1|Тервадол 500 мг табл. х 20|1||A1"));

    Publish("getProducts", Product("A1", "Тервадол"));
    Publish(
        "getSuppliers",
        R"(<supplier><id>9</id><name>Х</name><keys><key name="EIK" data="999900116"/></keys></supplier>)");
    UpdateSharedList(ESharedList::Products);
    UpdateSharedList(ESharedList::Suppliers);
    SendOwnSupplierCodes();
    EXPECT_EQ(Server.Look([](auto& It) { return It.Received["product_mapping"].join(';'); }), "A1|9|100001");
    Server.Unavailable = 1;
    EXPECT_REFUSAL(SendOwnNomenclature(), "Грешка при регистриране на данни");
}
