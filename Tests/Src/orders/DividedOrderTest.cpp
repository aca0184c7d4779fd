#include "Src/orders/dividing/DividedOrder.h"
#include "Platform/files/Files.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/orders/chain/OrderForSite.h"
#include "Src/orders/dividing/OrderSuppliersSelectForm.h"
#include "Src/orders/internet/InternetOrderForm.h"
#include "Src/orders/window/OrderForm.h"
#include "Src/orders/window/OrderRecovery.h"
#include "Tests/Src/orders/NewOrder.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/OrdersFolder.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/ShownForms.h"
#include "Tests/Support/Windows.h"

#include <QMenu>

namespace {

constexpr int Distributor = 2, Second = 3, Third = 4;

TOffer Offered(int SupplierID, const char* Price)
{
    TOffer Offer;
    Offer.SupplierID = SupplierID;
    if (*Price)
        Offer.Price = Currency::FromString(Price);
    return Offer;
}

TEST(SupplierChoice, GoesByPreferencePriceAndOrder)
{
    const TOrderSupplier Plain{.ID = 1}, Percent{.ID = 1, .MayBeDearer = 5},
        Amount{.ID = 1, .MayBeDearerBy = Currency::FromString("0.5")}, Eighths{.ID = 1, .MayBeDearer = 2.125};
    struct {
        const char* Case;
        TOrderSupplier First;
        const char *FirstPrice, *SecondPrice;
        int Preferred, Present, Chosen;
    } Cases[] = {
        {"the cheapest", Plain, "10.01", "10", -1, 0, 2},
        {"of equal ones the first", Plain, "10.004", "10", -1, 0, 1},
        {"of equal ones who has it", Plain, "10", "10", -1, 2, 2},
        {"who has it, but became dearer", Plain, "10", "12", -1, 2, 1},
        {"5 % dearer", Percent, "10.5", "10", -1, 0, 1},
        {"more than 5 % dearer", Percent, "10.51", "10", -1, 0, 2},
        {"an eighth of a per cent counts, too", Eighths, "3.13", "3.06", -1, 0, 1},
        {"50 stotinki dearer", Amount, "10.5", "10", -1, 0, 1},
        {"51 stotinki dearer", Amount, "10.51", "10", -1, 0, 2},
        {"the article's own", Plain, "10", "20", 2, 1, 2},
        {"the article's own has no price", Plain, "10", "", 2, 0, 1},
        {"nobody has one", Plain, "", "", 2, 1, 0},
    };
    for (const auto& Case : Cases) {
        const std::vector<TOffer> Offers{Offered(1, Case.FirstPrice), Offered(2, Case.SecondPrice)};
        const TOffer* Chosen = ChooseSupplier(Offers, {Case.First, {.ID = 2}}, Case.Preferred, Case.Present);
        EXPECT_EQ(Chosen ? Chosen->SupplierID : 0, Case.Chosen) << Case.Case;
    }
}

TEST(SupplierChoice, RebatesAndTheOtherStoreMakeThePrice)
{
    const TOrderSupplier Divides{.ID = 1, .Rebate = 10, .FundRebate = 20}, Gives{.ID = 1, .Rebate = 100};
    const TOrderSupplier Three{.ID = 1, .Rebate = 3};
    TOrderSupplier Multiplies = Divides;
    Multiplies.MultipliesRebate = true;
    struct {
        TOrderSupplier Supplier;
        const char *Price, *FundPrice;
        bool IsForFund;
        TDeliveryKind Store;
        bool ComparesStores;
        const char* Expected;
        TDeliveryKind From;
    } Cases[] = {
        {Divides, "11", "", false, dkFreeSale, false, "10", dkFreeSale},
        {Multiplies, "11", "", false, dkFreeSale, false, "9.9", dkFreeSale},
        {Gives, "11", "", false, dkFreeSale, false, "0", dkFreeSale},
        {Divides, "11", "12", false, dkNZOK, false, "10", dkNZOK},
        {Divides, "11", "11.4", true, dkFreeSale, true, "9.5", dkNZOK}, // dearer before the rebates
        {Divides, "11", "11.4", false, dkFreeSale, true, "10", dkFreeSale},
        {Divides, "11", "12", true, dkFreeSale, true, "10", dkFreeSale},
        {Divides, "11", "", false, dkNZOK, true, "10", dkFreeSale},
        {Divides, "", "12", true, dkFreeSale, false, "", dkFreeSale},
        {Divides, "", "12", false, dkNZOK, true, "10", dkNZOK}, // the other store has no price
        {Divides, "14", "12", false, dkNZOK, true, "12.73", dkFreeSale},
        {Three, "0.86", "", false, dkFreeSale, false, "0.83", dkFreeSale}, // 0.83495...
    };
    for (size_t At = 0; At < std::size(Cases); ++At) {
        const auto& Case = Cases[At];
        TListedArticle Listed;
        Listed.IsForFund = Case.IsForFund;
        Listed.Price = Offered(1, Case.Price).Price;
        Listed.FundPrice = Offered(1, Case.FundPrice).Price;
        const TOffer Offer = OfferFrom(Case.Supplier, Listed, Case.Store, Case.ComparesStores);
        EXPECT_EQ(Offer.Price ? Offer.Price->ToString().toStdString() : "", Case.Expected) << At;
        EXPECT_EQ(Offer.Store, Case.From) << At;
    }
}

TEST(SupplierChoice, TheLastDigitOfAGLNChecksTheOthers)
{
    EXPECT_TRUE(IsValidGLN(" 3800001000019 "));
    EXPECT_TRUE(IsValidGLN("0000000000000"));
    for (const char* Wrong : {"3800001000015", "380000100001", "38000010000a9", ""})
        EXPECT_FALSE(IsValidGLN(Wrong)) << Wrong;
}

class DividedOrders : public TOpenPharmacyTest {
protected:
    DividedOrders()
    {
        AppOptions->SetBackupDir(Folder.path());
        OrderAddOns = {[](TOrderWindow& Window) -> std::unique_ptr<TOrderAddOn> {
            auto* Form = dynamic_cast<TOrderForm*>(&Window);
            return Form ? std::make_unique<TDividedOrder>(*Form) : nullptr;
        }};
        for (const int ID : {1, 2, 3, 5})
            Change("INSERT INTO SUPPLIER_CODE (ID, ARTICLE_ID, SUPPLIER_ID, SUPPLIER_CODE) "
                   "VALUES (NEXT VALUE FOR SUPPLIER_CODE_ID, :ID, 3, 'M0000' || :ID)",
                   {{"ID", ID}});
        Change("DELETE FROM ARTICLE_PREF_SUPPLIER");
        Change("DELETE FROM WS_ORDER_CHAIN_OBJECT"); // it has no other sites
        for (const int ID : {Second, Third})
            CopySupplierArticlesToPriceList(ID);
        Price(Distributor, 1, 10);
        Price(Second, 1, 9);
        Price(Distributor, 3, 10);
        Price(Second, 3, 9);
        Price(Third, 3, 8);
        Price(Distributor, 5, 10);
        Price(Second, 5, 11);
        Price(Third, 5, 12);
        TOrderSuppliers Suppliers;
        for (const int ID : {Distributor, Second, Third})
            Suppliers.push_back(NewOrderSupplier(ID));
        WriteOrderSuppliers(Suppliers);
    }
    ~DividedOrders() override
    {
        OrderAddOns.clear();
        QFile::remove(QDir(TAppOptions::ProgramFolder()).filePath("OrdSuppliers.cfg"));
    }

    void Price(int SupplierID, int ArticleID, int Whole)
    {
        if (SupplierID == Distributor)
            Change("UPDATE ARTICLE_ORVEL SET PRICE = :PRICE WHERE ID = 100000 + :ID",
                   {{"PRICE", Whole}, {"ID", ArticleID}});
        else
            Change(R"(UPDATE ARTICLE_SUPPLIER SET PRICE_WITH_DISCOUNT = :PRICE
                      WHERE SUPPLIER_ID = :SUPPLIER AND SUPPLIER_CODE = (
                          SELECT SUPPLIER_CODE FROM SUPPLIER_CODE WHERE SUPPLIER_ID = :SUPPLIER AND ARTICLE_ID = :ID))",
                   {{"PRICE", Whole}, {"SUPPLIER", SupplierID}, {"ID", ArticleID}});
    }

    std::unique_ptr<TOrderForm> Open()
    {
        auto Form = OpenNewOrder(Answers);
        EXPECT_TRUE(Form->Add({{.ArticleID = 1, .Quantity = 4},
                               {.ArticleID = 3, .Quantity = 2},
                               {.ArticleID = 5, .Quantity = 6},
                               {.ArticleID = 121}},
                              ERepeated::Refuse)
                        .isEmpty());
        return Form;
    }

    static int SupplierOf(TOrderForm& Form, int ArticleID)
    {
        return Form.Lines().FindArticle(ArticleID)->Offer.SupplierID;
    }

    // Chooses this item of the menu for sending.
    static void Send(TOrderForm& Form, const QString& To)
    {
        QMenu Menu;
        for (const auto& AddOn : Form.AddOns())
            AddOn->FillSendMenu(Menu);
        for (QAction* Action : Menu.actions())
            if (Action->text() == To)
                return Action->trigger();
        ADD_FAILURE() << To.toStdString();
    }

    void GiveUp(TOrderForm& Form)
    {
        Answers.Click("Yes");
        RunAction(Form, "acCancel");
    }

    const TSettingsFolder Remembered;
    const QTemporaryDir Folder;
    const TOrdersFolder Orders;
};

TEST_F(DividedOrders, EachLineGoesToTheCheapestAndStaysWhereTheUserPutIt)
{
    const auto Form = Open();
    EXPECT_EQ(SupplierOf(*Form, 1), Second);
    EXPECT_EQ(SupplierOf(*Form, 3), Third);
    EXPECT_EQ(SupplierOf(*Form, 5), Distributor);
    EXPECT_EQ(SupplierOf(*Form, 121), 0);
    TDataSet& Rows = GridRows(*Form, "dgrOrder");
    ASSERT_TRUE(Rows.Locate("ARTICLE_ID", 3));
    EXPECT_EQ(Rows["SPL_3_ART_ID"].AsString(), "M00003");
    EXPECT_EQ(Rows["SRC_SUPPLIER_BUY_PRICE"].AsCurrency(), Currency(8));
    EXPECT_EQ(Rows["TOTAL_BUY_PRICE"].AsCurrency(), Currency(16));

    Answers.Do([](TForm& Choice) { // chooses the distributor by hand
        ASSERT_TRUE(GridRows(Choice).Locate("SUPPLIER_ID", Distributor));
        Choice.CloseWith(mrOk);
    });
    RunAction(*Form, "acSelectSupplier");
    EXPECT_EQ(SupplierOf(*Form, 3), Distributor);
    Price(Distributor, 3, 12);
    for (const auto& [Answer, Expected] : {std::pair("No", Distributor), {"Yes", Third}}) {
        Answers.Click(Answer);
        RunAction(*Form, "acRefreshPricesData");
        EXPECT_EQ(SupplierOf(*Form, 3), Expected);
        EXPECT_EQ(Form->Lines().FindArticle(3)->BuyPrice(), Currency(Expected == Third ? 8 : 12));
    }
    Price(Third, 3, 0); // his price list doesn't have it now
    for (const auto& [Answer, Expected] : {std::pair("No", Third), {"Yes", Second}}) {
        Answers.Click(Answer);
        RunAction(*Form, "acRefreshPricesData");
        EXPECT_EQ(SupplierOf(*Form, 3), Expected);
        EXPECT_EQ(Form->Lines().FindArticle(3)->BuyPrice(), Currency(Expected == Third ? 8 : 9));
    }
    GiveUp(*Form);
}

TEST_F(DividedOrders, OnlyWhatWasSentLeavesTheOrder)
{
    const auto Form = Open();
    Find<QCheckBox>(*Form, "cbxRemoveItemsAfterSending")->setChecked(true);
    Find<QCheckBox>(*Form, "cbxCreateNewOrderAfterRemoving")->setChecked(true);
    Answers.Choose({}); // names no file
    Send(*Form, NewOrderSupplier(Second).Name);
    EXPECT_EQ(Form->Lines().Count(), 4);

    const QString FileName = Folder.filePath("share.xml");
    Answers.Choose({FileName});
    Answers.Click("OK");
    Send(*Form, NewOrderSupplier(Second).Name);
    EXPECT_TRUE(ReadFile(FileName).contains("<EAN>M00001</EAN>"));
    EXPECT_FALSE(Form->Lines().FindArticle(1));
    EXPECT_EQ(Form->Lines().Count(), 3);
    EXPECT_EQ(There("SELECT FIRST 1 SUPPLIER_ID FROM DELIVERY_ORDER ORDER BY ID DESC").toInt(), Second);
    EXPECT_EQ(There("SELECT COUNT(*) FROM DELIVERY_ORDER_ITEM WHERE DELIVERY_ORDER_ID = "
                    "(SELECT MAX(ID) FROM DELIVERY_ORDER)")
                  .toInt(),
              1);
    Send(*Form, NewOrderSupplier(Second).Name); // there is nothing left for him
    EXPECT_EQ(Remembered.Told.size(), 1);
    TDataSet& Rows = GridRows(*Form, "dgrOrder");
    Rows.Edit();
    Rows["QUANTITY_ORDERED"] = 38000011; // a barcode scanned as a quantity
    RunAction(*Form, "acSend");
    EXPECT_EQ(Remembered.Told.size(), 2);
    GiveUp(*Form);
}

// When the user gives up his changes, the lines that were sent are gone from the stored order all the same.
TEST_F(DividedOrders, AShareLeavesAStoredOrderAtOnceAndAlone)
{
    TOrderLines Lines;
    for (TOrderedArticle& Article : ReadArticles({}, {1, 3, 5})) {
        TOrderLine& Line = Lines.Add();
        Line.Article = std::move(Article);
        Line.Ordered = 2;
    }
    TSupplierOrder Order;
    Order.Load(StoreSupplierOrder(Lines, 0, dkFreeSale));
    Order.Lines.FindArticle(5)->Ordered = 6;
    WriteOrderTo(OrderRecoverFile(), Order);
    Answers.Click("Yes");
    TOrderForm Form;
    ASSERT_TRUE(Form.OpenOrder());
    ASSERT_EQ(SupplierOf(Form, 1), Second);
    Find<QCheckBox>(Form, "cbxRemoveItemsAfterSending")->setChecked(true);
    Answers.Choose({Folder.filePath("share.xml")});
    Answers.Click("OK");
    Send(Form, NewOrderSupplier(Second).Name);
    EXPECT_EQ(Form.Lines().FindArticle(5)->Ordered, 6);

    Form.Lines().FindArticle(3)->Ordered = 1; // one pack was given by another site of the chain
    Form.RemoveLines([](const TOrderLine&) { return false; }, {Form.Lines().FindArticle(3)->StoredID});
    GiveUp(Form);
    TSupplierOrder Now;
    Now.Load(Order.DocumentNo);
    ASSERT_EQ(Now.Lines.Count(), 2);
    EXPECT_EQ(Now.Lines.FindArticle(3)->Ordered, 1);
    EXPECT_EQ(Now.Lines.FindArticle(5)->Ordered, 2);
}

TEST_F(DividedOrders, AllSharesAreWrittenAtOnceAndNoneOverAnother)
{
    for (int Time = 1; Time <= 2; ++Time) {
        const auto Form = Open();
        Form->RemoveLines([](const TOrderLine& Line) { return Line.Offer.SupplierID == Distributor; });
        Answers.Click("OK");
        Send(*Form, "Към всички указани доставчици");
        EXPECT_EQ(QDir(TAppOptions::OrdersFolder() + "/AutoOrders").entryList(QDir::Files).size(), 2 * Time);
        EXPECT_EQ(Form->Lines().Count(), 3);
        GiveUp(*Form);
    }
}

TEST_F(DividedOrders, ASupplierWhoJoinsLaterIsComparedAtOnce)
{
    TOrderSuppliers Two = ReadOrderSuppliers();
    Two.back() = NewOrderSupplier(0); // "Без доставчик" isn't a supplier
    WriteOrderSuppliers(Two);
    const auto Form = Open();
    EXPECT_EQ(SupplierOf(*Form, 3), Second);
    Change("UPDATE OR INSERT INTO SUPPLIER_ADD (ID, GLN) VALUES (:ID, '3800001000019')", {{"ID", Second}});
    Answers.Do([&](TForm& List) {
        Answers.Do([](TForm& Choice) {
            EXPECT_FALSE(GridRows(Choice).Locate("ID", 0));
            ASSERT_TRUE(GridRows(Choice).Locate("ID", Third));
            Choice.CloseWith(mrOk);
        });
        RunAction(List, "acAdd");
        RunAction(List, "acMoveUp"); // he stays below the distributor
        RunAction(List, "acMoveUp");
        EXPECT_EQ(GridRows(List).Value(0, "SUPPLIER_ID").toInt(), Distributor);
        EnterCell(GridRows(List), 1, "REBATE_DISCOUNT", 10);
        Answers.Click("Yes"); // agrees that all lines choose their suppliers anew
        RunAction(List, "acOk");
    });
    RunAction(*Form, "acSupplierPriceLists");
    EXPECT_EQ(SupplierOf(*Form, 3), Third);
    EXPECT_TRUE(Find<TGrid>(*Form, "dgrOrder")->HasColumn("SPL_4_BUY_PRICE"));
    const TOrderSuppliers Kept = ReadOrderSuppliers();
    ASSERT_EQ(Kept.size(), 3u);
    EXPECT_EQ(Kept[1].ID, Third);
    EXPECT_EQ(Kept[1].Rebate, 10);
    EXPECT_EQ(NewOrderSupplier(Second).GLN, "3800001000019"); // entered at another workstation
    GiveUp(*Form);
}

// The distributor's window takes his goods for the fund. The other supplier's service refuses one of three
// lines. Goods that nobody offers are saved as a sheet.
TEST_F(DividedOrders, EverybodyGetsHisShareOfBothStores)
{
    AppOptions->SetUseExtOrderPriceComparison(true);
    const auto After = qScopeGuard([] { AppOptions->SetUseExtOrderPriceComparison(false); });
    Change("UPDATE ARTICLE_ORVEL SET PRICE = 10, NZOK_PRICE = 7 WHERE ID = 100035");
    Change("UPDATE ARTICLE_SUPPLIER SET PRICE_WITH_DISCOUNT = 8, NZOK_PRICE_WITH_DISCOUNT = 9 "
           "WHERE SUPPLIER_ID = 4 AND SUPPLIER_CODE = 'L-35'");
    Price(Third, 5, 1);
    Price(Third, 6, 1);
    Change("UPDATE SUPPLIER_ARTICLE SET IS_DRUG = 'T' WHERE SUPPLIER_ID = 4 AND SUPPLIER_ARTICLE_ID = 'L-6'");
    General.SetLICENCE_DRUGS("");
    TOrderSuppliers Suppliers = ReadOrderSuppliers();
    Suppliers[2].HasService = true;
    WriteOrderSuppliers(Suppliers);

    TShownForms Shown;
    const auto Form = Open();
    Form->Add({{.ArticleID = 35, .Quantity = 2}, {.ArticleID = 6}}, ERepeated::Refuse);
    Find<QCheckBox>(*Form, "cbxRemoveItemsAfterSending")->setChecked(true);
    const auto Left = [&] {
        QList<int> IDs;
        for (const TOrderLine& Line : Form->Lines())
            IDs += Line.Article.ID;
        return IDs;
    };
    const auto Handed = [&](const QString& Window, TDeliveryKind Store) {
        auto* Order = qobject_cast<TInternetOrderForm*>(Shown.FindMDIChildByName(Window));
        return Order && Order->Params().Store == Store ? Order->Lines().Count() : -1;
    };

    ASSERT_TRUE(GridRows(*Form, "dgrOrder").Locate("ARTICLE_ID", 35));
    for (const int Expected : {Third, Distributor}) { // only the order's own store, then both again
        Form->AddOns()[0]->OpenCell("SRC_SUPPLIER_USE_SAME_TYPE");
        EXPECT_EQ(SupplierOf(*Form, 35), Expected);
    }
    Send(*Form, NewOrderSupplier(Distributor).Name + " - НЗОК");
    EXPECT_EQ(Handed("AutomaticOrderForm", dkNZOK), 1);
    EXPECT_EQ(Left(), (QList{1, 3, 5, 121, 6}));

    Answers.Click("OK"); // says that one is a controlled drug
    Send(*Form, NewOrderSupplier(Third).Name + " - своб. прод.");
    EXPECT_EQ(Handed("WSAutomaticOrderForm4_1", dkFreeSale), 2);
    EXPECT_EQ(Left(), (QList{1, 121, 6}));

    Change("INSERT INTO WS_ORDER_CHAIN_OBJECT (ID, NAME) "
           "VALUES (NEXT VALUE FOR WS_ORDER_CHAIN_OBJECT_ID, 'Аптека 2')");
    SetOrderSite(*Form, "Аптека 2");
    Answers.Do([](TForm& Choice) {
        ASSERT_TRUE(GridRows(Choice).Locate("ID", Third));
        Choice.CloseWith(mrOk);
    });
    Answers.Click("OK");
    Send(*Form, "Стоки с неустановен доставчик");
    EXPECT_EQ(QDir(TAppOptions::OrdersFolder() + "/AutoOrders").entryList({"O_*.XLS"}).size(), 1);
    EXPECT_EQ(Left(), QList{1}); // the supplier's own share was sent, too
    GiveUp(*Form);
}

} // namespace
