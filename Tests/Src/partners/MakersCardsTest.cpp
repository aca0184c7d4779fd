#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/partners/cards/CardService.h"
#include "Src/partners/cards/ProductList.h"
#include "Src/partners/Partners.h"
#include "Tests/Peers/partners/CardsFixture.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <gmock/gmock-matchers.h>

using EFault = TCardProgrammeServer::EFault;
using testing::HasSubstr;

class MakersCards : public TOpenPharmacyTest, public testing::WithParamInterface<TCardProgramme> {
protected:
    MakersCards()
    {
        Change("DELETE FROM " + Table());
        Server().Cards = {{"12/3 4", {true, "-1.5", {{"P-1", 3}}}}, {"99", {false, "", {}}}};
        Server().Products = {{"P-1", "Тервадол & Ко"}, {"P-2", "Ибрелан"}, {"3800000000011", "Мигренелан"}};
    }

    TCardProgramme Programme() const { return GetParam(); }
    TCardProgrammeServer& Server() { return Programmes[Programme()]; }
    QString Table() const { return DetailsOf(Programme()).Table; }
    QString Version() const { return ReadEnvVar(DetailsOf(Programme()).VersionKey, "0").toString(); }

    void SetUpLinkedProducts()
    {
        UpdateProducts(Programme());
        Link("P-1", 1);
        Link("P-2", 2);
    }
    void Link(const QString& Code, int Article)
    {
        LinkProduct(Programme(),
                    There("SELECT ID FROM " + Table() + " WHERE PRODUCT_CODE = '" + Code + "'").toInt(),
                    Article);
    }
    // The products with the articles that are linked to them: "P-1:1 P-2:2 P-3:".
    std::string Links()
    {
        QStringList All;
        const auto Rows = OpenQuery("SELECT * FROM " + Table() + " ORDER BY PRODUCT_CODE");
        for (; !Rows->IsEof(); Rows->Next())
            All += (*Rows)["PRODUCT_CODE"].AsString() + ":" + (*Rows)["ARTICLE_ID"].AsString();
        return All.join(' ').toStdString();
    }

    static std::string FailureOf(const std::function<void()>& Work)
    {
        try {
            Work();
        } catch (const EError& Error) {
            return Error.Message().toStdString();
        }
        return {};
    }

    TTestProgrammes Programmes;
};

INSTANTIATE_TEST_SUITE_P(, MakersCards, testing::Values(cpPfizer, cpMerz),
                         [](const auto& Each) { return DetailsOf(Each.param).Name.toStdString(); });

TEST_P(MakersCards, TheServiceTellsWhatACardBuys)
{
    SetUpLinkedProducts();
    const TCardService Service(Programme());
    Service.CheckCard("12/3 4");
    EXPECT_EQ(FailureOf([&] { Service.CheckCard("99"); }), "Картата не е активирана.");

    const qsizetype Asked = Server().Asked.size();
    EXPECT_FALSE(Service.AskTerms("12/3 4", 3, 1));
    EXPECT_EQ(Server().Asked.size(), Asked);
    const auto Terms = Service.AskTerms("12/3 4", 1, 2);
    ASSERT_TRUE(Terms);
    EXPECT_EQ(*Terms, (TCardTerms{Programme(), "P-1", 0, Currency(1.5), 3}));
    EXPECT_EQ(FailureOf([&] { Service.AskTerms("12/3 4", 2, 1); }), "Картата няма лимит.");

    const auto Discount = [&](const char* Written) {
        Server().Look([&](TCardProgrammeServer& Its) { Its.Cards["12/3 4"].Discount = Written; });
        return Service.AskTerms("12/3 4", 1, 1)->USPDiscountSum;
    };
    for (const auto& [Written, Read] : {std::pair("7,5", 7.5), {"", 0}, {"2", 2}})
        EXPECT_EQ(Discount(Written), Currency(Read)) << Written;
    EXPECT_THROW(Discount("inf"), EConvertError);
    General.SetPfizerPasswordNew(TSecret("wrong"));
    General.SetMerzPasswordNew(TSecret("wrong"));
    EXPECT_EQ(FailureOf([&] { Service.SendStock({{"P-1", 2}}); }), "UNAUTHORIZED");
    General.SetPfizerPasswordNew(TSecret());
    General.SetMerzPasswordNew(TSecret());
    EXPECT_THAT(FailureOf([&] { Service.CheckCard("12/3 4"); }), HasSubstr("атрибути в настройките"));
}

TEST_P(MakersCards, AnOrderIsWeighedThenBookedOnceAndARefusalNamesTheArticles)
{
    SetUpLinkedProducts();
    const int Lot = There("SELECT MIN(ID) FROM DELIVERY_ITEM").toInt();
    const TCardService Service(Programme());
    TCardOrder Order{0, {{"P-1", Lot, 2, Currency(12.5), Currency(3.75)}, {"P-1", Lot, 1, 4, 0}}};
    Service.SendOrder("12/3 4", Order);
    EXPECT_EQ(Server().Weighed.size(), 1);
    EXPECT_TRUE(Server().Orders.empty());

    Order.SaleID = 77;
    Service.SendOrder("12/3 4", Order);
    ASSERT_EQ(Server().Orders.size(), 1);
    const auto Items = Server().Orders[0].Items;
    EXPECT_EQ(std::tuple(Items[0].Packs, Items[0].Price, Items[0].Discount), std::tuple(2, 12.5, 3.75));
    EXPECT_EQ(std::tuple(Items[1].Packs, Items[1].Price, Items[1].Discount), std::tuple(1, 4, 0));
    EXPECT_EQ(Items[0].Supplier, There(R"(SELECT COALESCE(NULLIF(S.BULSTAT, ''), S.NAME)
                                          FROM DELIVERY_ITEM L, DELIVERY D, SUPPLIER S
                                          WHERE D.ID = L.DELIVERY_ID AND S.ID = D.SUPPLIER_ID AND L.ID = )" +
                                       QString::number(Lot))
                                     .toString());

    Order = {0, {{"P-2", Lot, 1, 4, 1}, {"X", Lot, 1, 4, 1}}};
    EXPECT_THAT(FailureOf([&] { Service.SendOrder("12/3 4", Order); }),
                testing::AllOf(HasSubstr("\r\n2 : "), HasSubstr("\r\nX : Непознат продуктов код\r\n")));
    EXPECT_EQ(FailureOf([&] { Service.SendOrder("12/3 4", {}); }), "Няма данни за продукти!");
}

TEST_P(MakersCards, ANewListKeepsTheLinksOfWhatStays)
{
    const bool ReplacesList = DetailsOf(Programme()).ReplacesList;
    SetUpLinkedProducts();
    EXPECT_EQ(There("SELECT PRODUCT_DESCRIPTION FROM " + Table() + " WHERE PRODUCT_CODE = 'P-1'"),
              "Тервадол & Ко");
    EXPECT_EQ(There("SELECT BARCODE1 FROM " + Table() + " WHERE PRODUCT_CODE = '3800000000011'"),
              "3800000000011");
    EXPECT_THAT(FailureOf([&] { Link("P-2", 1); }), HasSubstr("свързана вече с друга стока"));

    const QString FundCode =
        There("SELECT FIRST 1 NZOK_CODE FROM ARTICLE_NZOK WHERE NZOK_CODE LIKE 'CF___'").toString();
    const QString Article =
        There("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = '" + FundCode + "'").toString();
    Server().Look([&](TCardProgrammeServer& Its) {
        Its.Version = "8";
        Its.Products = {
            {"P-1", "Първо име"}, {"P-1", "Второ име"}, {FundCode, "По код"}, {"P-3", "По код", FundCode}};
        if (!ReplacesList)
            Its.Products.push_back({"P-2", "", {}, {}, {}, false});
    });
    EXPECT_EQ(UpdateProductsAtCounter(Programme()), ReplacesList ? 1 : 2);
    const std::string Kept = "P-1:1 P-3:";
    EXPECT_EQ(Links(), (ReplacesList ? "" : "3800000000011: ") +
                           (FundCode + ":" + Article + " ").toStdString() + Kept);
    EXPECT_EQ(There("SELECT PRODUCT_DESCRIPTION FROM " + Table() + " WHERE PRODUCT_CODE = 'P-1'"),
              "Второ име");
    EXPECT_EQ(Version(), "8");
}

TEST_P(MakersCards, WhatIsNoWholeListChangesNothing)
{
    SetUpLinkedProducts();
    const std::string Before = Links();
    const auto ExpectRefused = [&](const char* Why) {
        EXPECT_NE(FailureOf([&] { UpdateProducts(Programme()); }), "") << Why;
        EXPECT_EQ(std::pair(Links(), Version()), std::pair(Before, QString("7"))) << Why;
    };
    Server().Look([](TCardProgrammeServer& Its) { Its.Version = "8"; });
    Server().Fault = EFault::Half;
    ExpectRefused("half a list");
    Server().Fault = EFault::Lost;
    ExpectRefused("no answer");
    Server().Fault = EFault::None;
    if (DetailsOf(Programme()).ReplacesList) {
        Server().Look([](TCardProgrammeServer& Its) { std::exchange(Its.Products, {}); });
        ExpectRefused("an empty list");
    }
    Server().Look([](TCardProgrammeServer& Its) {
        Its.Version.clear();
        Its.Products = {{"P-9", "Нова"}};
    });
    ExpectRefused("no version");
    Server().Look([](TCardProgrammeServer& Its) {
        Its.Version = "8";
        Its.Products = {{"P-1", "Ново име"}, {"P-8", "Нова"}, {"P-9", "Нова"}};
    });
    Change("ALTER TABLE " + Table() + " ADD CHECK (PRODUCT_CODE <> 'P-9')");
    ExpectRefused("a fault half way");
    if (DetailsOf(Programme()).ReplacesList)
        return;
    Server().Look([](TCardProgrammeServer& Its) { Its.Products.clear(); }); // it names only what has changed
    UpdateProducts(Programme());
    EXPECT_EQ(std::pair(Links(), Version()), std::pair(Before, QString("8")));
}

TEST_P(MakersCards, TheListIsAskedForOnceADayByOneWorkstation)
{
    General.SetHasPfizerContractNew(Programme() == cpPfizer);
    General.SetHasMerzContractNew(Programme() == cpMerz);
    SetUpLinkedProducts();
    Link("3800000000011", 3);
    const qsizetype Before = Server().Asked.size();
    UpdateDueProducts();
    EXPECT_EQ(Server().Asked.size(), Before);

    WriteEnvVar(DetailsOf(Programme()).LastUpdateKey, N18Date().addDays(-1));
    TDM* const Own = DM;
    TDM Other;
    Other.Connect(Pharmacy.Path(), "SYSDBA", {});
    std::optional<TLastingLock> Turn(DetailsOf(Programme()).Turn);
    DM = Own;
    UpdateDueProducts();
    EXPECT_EQ(Server().Asked.size(), Before);
    EXPECT_THAT(FailureOf([&] { UpdateProducts(Programme()); }), HasSubstr("от друг компютър"));

    DM = &Other;
    Turn.reset();
    DM = Own;
    UpdateDueProducts();
    EXPECT_EQ(Server().Asked.size(), Before + (DetailsOf(Programme()).TakesStock ? 2 : 1));
    EXPECT_EQ(Server().Stock.value("P-1"),
              DetailsOf(Programme()).TakesStock
                  ? There(R"(SELECT SUM(L.QUANTITY_LEFT) / CAST(MAX(M.FACTOR) AS DOUBLE PRECISION)
                             FROM DELIVERY_ITEM L, MEASURE M
                             WHERE L.ARTICLEID = 1 AND M.ARTICLE_ID = 1 AND M.IS_ATOMIC = 'T')")
                        .toDouble()
                  : 0);
}

TEST_P(MakersCards, TheWindowLinksAProductWithAnArticleOrMakesOne)
{
    SetUpLinkedProducts();
    const std::unique_ptr<TForm> List(Programme() == cpPfizer ? NewPfizerProductsForm()
                                                              : NewMerzProductsForm());
    EXPECT_TRUE(List->windowTitle().endsWith("(текуща версия: 7)"));
    TDataSet& Rows = GridRows(*List, "dgrProducts");
    const auto Choose = [&](int Article, bool IsTaken = false) {
        Answers.Do([Article](TForm& Lookup) {
            ASSERT_TRUE(GridRows(Lookup).Locate("ID", Article));
            Lookup.CloseWith(mrOk);
        });
        if (IsTaken)
            Answers.CloseWith(mrOk);
        RunAction(*List, "acEdit");
    };
    Rows.Locate("PF_PRODUCT_CODE", "P-1");
    Choose(3);
    EXPECT_EQ(Rows["ARTICLE_ID"].AsInteger(), 3);
    Choose(2, true);
    EXPECT_THAT(Answers.Last(), HasSubstr("свързана вече с друга стока"));
    Answers.Click("Yes");
    RunAction(*List, "acDelete");
    EXPECT_TRUE(Rows["ARTICLE_ID"].IsNull());

    Answers.Do([](TForm& Card) { Card.CloseWith(mrOk); });
    RunAction(*List, "acAdd");
    EXPECT_EQ(Rows["ARTICLE_NAME"].AsString(), "Тервадол & Ко");
}
