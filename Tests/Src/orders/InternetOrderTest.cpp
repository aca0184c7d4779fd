#include "Platform/db/DatabaseError.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Failures.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/orders/distributor/SplitOrders.h"
#include "Src/orders/files/OrderFile.h"
#include "Src/orders/internet/CheckBeforeSending.h"
#include "Src/orders/internet/ServiceOrder.h"
#include "Src/orders/Orders.h"
#include "Src/orders/services/ServiceSettings.h"
#include "Tests/Peers/orders/OrderingService.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/Windows.h"

#include <QMenu>

namespace {

// A supplier whose answers the test sets.
struct TSupplier {
    QStringList Sent, Refusals;
    std::vector<TEarlierLine> Earlier;
    std::function<void()> Fail;
};

class TChannel : public TOrderChannel {
public:
    explicit TChannel(TSupplier& Supplier) : FSupplier(Supplier) {}
    std::vector<TTour> Tours(const TInternetOrder&) override { return {}; }
    TOrderAnswer Send(TInternetOrder& Order) override
    {
        if (FSupplier.Fail)
            FSupplier.Fail();
        for (const TOrderLine& Line : Order.Lines())
            FSupplier.Sent += QString("%1 x %2").arg(Line.Offer.Code).arg(Line.Ordered);
        return {};
    }
    std::vector<TEarlierLine> OrderedToday(const TInternetOrder&) override { return FSupplier.Earlier; }
    QStringList DeliveredRefusals() override { return FSupplier.Refusals; }

private:
    TSupplier& FSupplier;
};

class InternetOrders : public TOpenPharmacyTest {
protected:
    std::unique_ptr<TInternetOrderForm> Open(TDeliveryKind Store = dkFreeSale)
    {
        auto Form = New();
        Form->OpenEmpty(Store);
        return Form;
    }
    std::unique_ptr<TInternetOrderForm> New()
    {
        TInternetOrderRules Kept = Rules();
        Kept.KeptFile = Folder.filePath("kept.dat");
        return std::make_unique<TInternetOrderForm>(Kept, std::make_unique<TChannel>(Supplier));
    }
    // The rules of an order that isn't kept in a file.
    static TInternetOrderRules Rules(bool MayBeSeveral = false)
    {
        return {.Name = "AutomaticOrderForm",
                .SupplierID = GetDistributorSupplierID(),
                .SupplierName = "Дистрибутор",
                .MayBeSeveral = MayBeSeveral};
    }

    TSupplier Supplier;
    TSettingsFolder Remembered;
    const QTemporaryDir Folder;
};

TEST_F(InternetOrders, ALineKnowsWhatTheSupplierSays)
{
    const auto Form = Open();
    EXPECT_TRUE(
        Form->Add({{.ArticleID = 1, .Quantity = 5}, {.Code = "100003", .Quantity = 25}}, ERepeated::Refuse)
            .isEmpty());
    TDataSet& Rows = GridRows(*Form, "dgrOrder");
    ASSERT_TRUE(Rows.Locate("ARTICLE_ID", 1));
    EXPECT_EQ(Rows["SUPPL_ARTICLE_ID_VIS"].AsString(), "100001");
    EXPECT_EQ(Rows["SUPPL_AKCIQ_QUANTITY"].AsInteger(), 10);
    EXPECT_TRUE(Form->dgrOrder->viewport()->toolTip().startsWith("АКЦИИ ЗА "));
    const Currency Price = Rows["SUPPL_PRICE"].AsCurrency();
    EnterCell(Rows, Rows.Row(), "QUANTITY_ORDERED", 12);
    EXPECT_EQ(Rows["SUPPL_PRICE"].AsCurrency(), PromotionPrice(Price, 3, 5));
    ASSERT_TRUE(Rows.Locate("ARTICLE_ID", 3));
    EXPECT_EQ(Rows["SUPPL_AKCIQ_QUANTITY"].AsInteger(), 20);
}

TEST_F(InternetOrders, StandByTheirCodesUntilTheUserSortsThem)
{
    const std::vector<TWanted> Goods{{.ArticleID = 7}, {.ArticleID = 1}};
    auto Form = Open();
    Form->Add(Goods, ERepeated::Refuse);
    EXPECT_EQ(GridRows(*Form, "dgrOrder").Value(0, "ARTICLE_ID"), 1);
    Form->dgrOrder->SortBy("ARTICLE_ID desc");
    Form->show();
    Form->hide(); // remembers how the user has left it
    Form = Open();
    Form->Add(Goods, ERepeated::Refuse);
    EXPECT_EQ(GridRows(*Form, "dgrOrder").Value(0, "ARTICLE_ID"), 7);
}

TEST_F(InternetOrders, WhatMayNotBeOrderedIsRefused)
{
    General.SetLICENCE_DRUGS("");
    EXPECT_EQ(
        Open()->Add({{.Code = "100064"}, {.Code = "100110"}, {.Code = "999"}}, ERepeated::Refuse).size(), 3);
    Change("UPDATE ARTICLE_NZOK SET IS_FREE = 'T' WHERE ID = 36");
    const auto Fund = Open(dkNZOK);
    EXPECT_EQ(
        Fund->Add({{.Code = "100001"}, {.Code = "100036"}, {.NZOKCode = "CF141"}}, ERepeated::Refuse).size(),
        2);
    ASSERT_EQ(Fund->Lines().Count(), 1);
    EXPECT_EQ(Fund->Lines()[0].Article.ID, 35);
}

TEST_F(InternetOrders, LinesThatCantGoAreAskedAboutAndTheOthersAreSent)
{
    const auto Form = Open();
    Form->Add({{.ArticleID = 1, .Quantity = 5}, {.ArticleID = 121}, {.ArticleID = 2}}, ERepeated::Refuse);
    Supplier.Earlier = {{"100002", "ДВЕ", 1}};
    Answers.Click("Yes");                   // leaves out a line without a code
    Answers.Click("No", "заявите отново?"); // doesn't order again today
    Answers.Click("Yes");                   // sends the others
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Supplier.Sent, QStringList());
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Supplier.Sent, QStringList{"100001 x 5"});
    EXPECT_FALSE(QFile::exists(Folder.filePath("kept.dat")));
}

TEST_F(InternetOrders, AFundCodeOnTwoLinesIsNoDoubleWhereThereIsNone)
{
    TInternetOrder Order;
    Order.Params.Store = dkNZOK;
    for (const char* Fund : {"CF101", "CF101", "", "", "CF102"}) {
        TOrderLine& Line = Order.Lines().Add();
        Line.Article.NZOKCode = Fund;
        Line.Offer.Code = "1";
    }
    StartOrder(Order); // another order may have the same article
    TOrderLine& Other = Order.Lines().Add();
    Other.Article.NZOKCode = "CF101";
    Other.Offer.Code = "1";
    Answers.Click("Yes");
    EXPECT_TRUE(CheckBeforeSending(Order, {}, {}, "Дистрибутор"));
    EXPECT_EQ(Order.Orders[0]->Count(), 3);
    EXPECT_EQ(Order.Orders[1]->Count(), 1);
}

TEST_F(InternetOrders, TargetActionsOfAllOrdersGatherInOne)
{
    TInternetOrder Order;
    EXPECT_FALSE(GatherTargetActions(Order));
    const auto Add = [&](const char* Code, bool InTargetAction) {
        TOffer& Offer = Order.Lines().Add().Offer;
        Offer.Code = Code;
        Offer.InTargetAction = InTargetAction;
    };
    Add("1", true);
    Add("2", false);
    StartOrder(Order);
    Add("3", true);
    ASSERT_TRUE(GatherTargetActions(Order));
    ASSERT_EQ(Order.Orders.size(), 2u);
    EXPECT_EQ(Order.Orders[0]->Count(), 1);
    EXPECT_TRUE(Order.Lines().FindCode("1") && Order.Lines().FindCode("3"));
}

TEST_F(InternetOrders, GoodsAreChosenWithTheirGroupAndProducer)
{
    AppOptions->SetDeliveryOrderArticleInsertMode(1);
    AppOptions->SetShowArticleGroupAndProducerWhileChoosingArticleInDeliveryOrder(true);
    const auto Form = Open();
    const QVariant Producer =
        There("SELECT P.NAME FROM ARTICLE A JOIN PRODUCER P ON P.ID = A.PRODUCER_ID WHERE A.ID = 1");
    Answers.Do([&](TForm& List) {
        TDataSet& Rows = GridRows(List, "dgrRecords");
        EXPECT_TRUE(Rows.Locate("CODE", "100001"));
        EXPECT_EQ(Rows["PRODUCER_NAME"].AsString(), Producer.toString());
        emit Find<TGrid>(List, "dgrRecords")->DoubleClicked("NAME");
        TDataSet& Marked = GridRows(List, "dgrMarked");
        Marked.Edit();
        Marked["QUANTITY_ORDERED"] = 4;
        RunAction(List, "acUnMark"); // while a quantity is being typed
        EXPECT_TRUE(Marked.IsEmpty() && Remembered.Told.isEmpty());
        List.CloseWith(mrCancel);
    });
    RunAction(*Form, "acAdd");
    AppOptions->SetShowArticleGroupAndProducerWhileChoosingArticleInDeliveryOrder(false);
}

// When the user gives an article its code in the article's
// window, the order shows the supplier's offer for it.
TEST_F(InternetOrders, AnEditedArticleIsOfferedAnew)
{
    const auto Form = Open();
    Form->Add({{.ArticleID = 121}}, ERepeated::Refuse);
    EXPECT_EQ(Form->Lines()[0].Offer.Code, "");
    Answers.Do([](TForm& Card) {
        LinkSupplierCode(GetDistributorSupplierID(), 121, "100003");
        Card.CloseWith(mrOk);
    });
    RunAction(*Form, "acDrugReference");
    EXPECT_EQ(Form->Lines()[0].Offer.Code, "100003");
}

TEST_F(InternetOrders, AnOrderThatLosesItsLinesToTheChecksIsNotSent)
{
    const auto Form = Open();
    const std::vector<TWanted> Unknown{{.ArticleID = 121}}; // the supplier has no code for it
    Form->Add(Unknown, ERepeated::Refuse);
    Answers.Click("Yes");
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Remembered.Told.size(), 1);
    EXPECT_EQ(Form->dgrOrder->model()->rowCount(), 0);

    Form->Add({{.ArticleID = 1, .Quantity = 5}}, ERepeated::Refuse);
    StartOrder(Form->Order());
    Form->ShowOrder(1);
    Form->Add(Unknown, ERepeated::Refuse);
    Answers.Click("Yes");
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Supplier.Sent, QStringList{"100001 x 5"});
}

TEST_F(InternetOrders, ADatabaseThatIsLostDuringAQuestionDoesNotEndTheProgram)
{
    const auto Form = Open();
    Form->Add({{.ArticleID = 1}, {.ArticleID = 3}}, ERepeated::Refuse);
    Form->Lines().FindArticle(1)->Offer.Code.clear();
    InstallFailureHandler(false);
    Answers.Do([&](TForm& Question) {
        Execute(Pharmacy.Transaction(),
                "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID <> CURRENT_CONNECTION");
        Pharmacy.Transaction().Commit();
        Question.CloseWith(mrYes);
    });
    Answers.Click("Retry");
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Supplier.Sent, QStringList{"100003 x 1"});
}

// When goods are added that an order has already, a setting decides what happens.
TEST_F(InternetOrders, RepeatedGoodsFollowTheSettings)
{
    struct TCase {
        int InsertMode, Action, Ordered;
        size_t NotTaken;
    };
    for (const TCase& Case : {TCase{1, 0, 7, 0}, {1, 1, 2, 0}, {1, 2, 5, 1}, {0, 0, 5, 1}}) {
        SCOPED_TRACE(Case.InsertMode * 10 + Case.Action);
        AppOptions->SetDeliveryOrderArticleInsertMode(Case.InsertMode);
        AppOptions->SetDelOrderAddMultipleArticleDeniedDefActionAsInt(Case.Action);
        const auto Form = Open();
        Form->Add({{.Code = "100001", .Quantity = 5}}, ERepeated::Refuse);
        std::vector<TWanted> NotTaken;
        EXPECT_EQ(Form->Add({{.Code = "100001", .Quantity = 2}}, ERepeated::Stored, &NotTaken).size(), 1);
        EXPECT_EQ(Form->Lines()[0].Ordered, Case.Ordered);
        EXPECT_EQ(NotTaken.size(), Case.NotTaken);
    }
}

TEST_F(InternetOrders, AFileDividesItsLinesItself)
{
    ConnectOrders();
    const QString Name = Folder.filePath("a.ordxf");
    TOrderFile File;
    for (const auto& [Code, Order] : {std::pair("100001", 0), {"100002", 0}, {"100003", 2}})
        File.Lines.push_back({.Code = Code, .Order = Order});
    WriteDataPacket(Name, File, true);
    General.SetAutoOrderSplitQuantity(1);
    for (const bool IsDivided : {true, false}) {
        General.SetSplitAutoOrder(IsDivided);
        General.Save();
        GeneralOptions->Load();
        TInternetOrderForm Form(Rules(true), std::make_unique<TChannel>(Supplier));
        Form.OpenFile(Name, dkFreeSale);
        QList<int> Sizes;
        for (const auto& Lines : Form.Order().Orders)
            Sizes += Lines->Count();
        EXPECT_EQ(Sizes, IsDivided ? QList<int>({2, 0, 1}) : QList<int>{3});
    }
    OrderAddOns.clear();
}

TEST_F(InternetOrders, EachOfSeveralShowsItsOwnLinesWithTheirSales)
{
    ConnectOrders();
    General.SetSplitAutoOrder(true); // without limits, so the user divides it by himself
    General.Save();
    GeneralOptions->Load();
    TInternetOrderForm Form(Rules(true), std::make_unique<TChannel>(Supplier));
    Form.OpenEmpty(dkFreeSale);
    Form.Add({{.Code = "100001"}, {.Code = "100002"}, {.Code = "100003"}}, ERepeated::Refuse);
    const auto Menus = Form.findChildren<QMenu*>();
    QMenu& Move = **std::ranges::find(Menus, "Прехвърли към", &QMenu::title);
    EXPECT_TRUE(Move.menuAction()->isVisible());
    emit Move.aboutToShow();
    Move.actions().first()->trigger(); // moves them to a new order
    EXPECT_EQ(Form.dgrOrder->model()->rowCount(), 2);
    Answers.Do([](TForm& Period) { RunAction(Period, "acOk"); });
    RunAction(Form, "acAddPeriodInfoColumn");
    Form.ShowOrder(1);
    EXPECT_EQ(Form.dgrOrder->model()->rowCount(), 1);
    EXPECT_FALSE(GridRows(Form, "dgrOrder")["PERIOD1_QUANTITY_SOLD"].IsNull());
    OrderAddOns.clear();
}

TEST_F(InternetOrders, AnUnsentOneStaysAndIsThereAgain)
{
    {
        const auto Form = Open();
        Form->Add({{.ArticleID = 1, .Quantity = 5}}, ERepeated::Refuse);
        Supplier.Fail = [] { throw ERefused("Сървърът не приема заявки."); };
        RunAction(*Form, "acSendOrder");
        EXPECT_EQ(Remembered.Told, QStringList{"Сървърът не приема заявки."});
        Answers.Click("Yes");
        RunAction(*Form, "acClose");
    }
    const auto Form = New();
    ASSERT_TRUE(Form->OpenKept());
    EXPECT_EQ(Form->Lines().FindArticle(1)->Ordered, 5);
}

TEST_F(InternetOrders, WhatWentToAnotherOrderDoesNotComeBackWithTheKeptOne)
{
    auto Form = Open();
    Form->Add({{.ArticleID = 1}, {.ArticleID = 2}}, ERepeated::Refuse);
    Form->Lines().FindArticle(2)->Offer.InStock = false;
    KeepOpenWork();
    Answers.Click("OK");
    RunAction(*Form, "acGenerateOrderFromDenials");
    Form.reset(); // the program ends meanwhile
    const auto Again = New();
    ASSERT_TRUE(Again->OpenKept());
    EXPECT_EQ(Again->Lines().Count(), 1);
}

// A window that hands its goods over keeps no copy, so they must not get lost.
TEST_F(InternetOrders, GoodsThatAreHandedOverAreKeptOrNotTaken)
{
    const std::vector<TWanted> Goods{{.ArticleID = 1, .Quantity = 5}, {.ArticleID = 2, .Quantity = 7}};
    std::vector<TWanted> NotTaken;
    {
        const auto Form = Open();
        Form->Add(Goods, ERepeated::Add, &NotTaken);
    } // a power cut
    auto Form = New();
    ASSERT_TRUE(Form->OpenKept());
    EXPECT_EQ(Form->Lines().Count(), 2);
    ASSERT_TRUE(QDir(Folder.path()).removeRecursively());
    ASSERT_TRUE(QFile(Folder.path()).open(QFile::WriteOnly)); // a folder, so that the file can't be written
    EXPECT_THROW(
        Form->Add({{.ArticleID = 2, .Quantity = 1}, {.ArticleID = 2, .Quantity = 1}, {.ArticleID = 3}},
                  ERepeated::Add, &NotTaken),
        EError);
    EXPECT_EQ(Form->Lines().Count(), 2);
    EXPECT_EQ(Form->Lines().FindArticle(2)->Ordered, 7);
    Answers.Click("No", "ще бъде изгубено");
    EXPECT_FALSE(Form->close());
    Answers.Click("Yes");
    EXPECT_TRUE(Form->close());
    QFile::remove(Folder.path());
}

TEST_F(InternetOrders, AKeptOneOutlivesAFailureOfTheDatabase)
{
    {
        const auto Form = Open();
        Form->Add({{.ArticleID = 1}}, ERepeated::Refuse);
        KeepOpenWork();
    }
    Change("ALTER TABLE ARTICLE_ORVEL ALTER INTERNET_PROHIBITION TO OTHER");
    EXPECT_THROW(New()->OpenKept(), EDatabaseError);
    EXPECT_TRUE(QFile::exists(Folder.filePath("kept.dat")));
}

TEST_F(InternetOrders, OneThatIsKeptNowhereIsNotLostWithoutAQuestion)
{
    TInternetOrderForm Form(Rules(), std::make_unique<TChannel>(Supplier));
    Form.OpenEmpty(dkFreeSale);
    EXPECT_TRUE(Form.close());
    Form.Add({{.ArticleID = 1}}, ERepeated::Refuse);
    Answers.Click("No", "затворите/изтриете заявката?");
    EXPECT_FALSE(Form.close());
    Answers.Click("Yes"); // asked only once
    RunAction(Form, "acClose");
}

TEST_F(InternetOrders, OpiatesNeedTheNumberOfTheirForm)
{
    const auto Form = Open();
    General.SetLICENCE_DRUGS("123");
    Form->Add({{.Code = "100064"}}, ERepeated::Refuse);
    RunAction(*Form, "acProforma"); // only asks for the price, so it needs no agreement
    EXPECT_EQ(std::exchange(Supplier.Sent, {}).size(), 1);
    Answers.Do(Entering("  "));
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Remembered.Told.size(), 1);
    Answers.Do(Entering("000123"));
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Form->Order().SpecialFormNo, "000123");
    EXPECT_EQ(Supplier.Sent.size(), 1);
}

// With a supplier's service, the catalogue tells what he has. A sent order opens at the prices of its time.
TEST_F(InternetOrders, AServicesOrderIsSentAndOpensAsItWas)
{
    const int SupplierID = 4;
    TOrderingService Service(TOrderingService::EDialect::Plain);
    TWSOrderSettings Settings;
    Settings.LoadForSupplier(SupplierID);
    Settings.SetServerURL1(Service.Address());
    Settings.Save();
    const QString Code = There("SELECT MIN(SUPPLIER_ARTICLE_ID) FROM SUPPLIER_ARTICLE WHERE SUPPLIER_ID = 4 "
                               "AND IN_STOCK = 'T' AND IS_DRUG = 'F'")
                             .toString();
    Service.Goods[0].Code = Code;
    const auto Form = NewServiceOrder(SupplierID);
    Form->OpenEmpty(dkFreeSale);
    EXPECT_EQ(Form->Add({{.Code = Code, .Quantity = 2}}, ERepeated::Refuse), QStringList());
    const auto Price = Form->Lines()[0].Price();
    Answers.Click("acClose"); // closes the supplier's answer
    RunAction(*Form, "acSendOrder");
    EXPECT_EQ(Remembered.Told, QStringList());
    ASSERT_EQ(Service.Orders().size(), 1);
    EXPECT_EQ(Service.Orders().first().Goods, (QMap<QString, int>{{Code, 2}}));

    Change("UPDATE SUPPLIER_ARTICLE SET SALE_PRICE_WITH_DISCOUNT = 99");
    const auto Sent = NewServiceOrder(SupplierID);
    ShowSentOrder(*Sent, Form->Order().StoredID);
    ASSERT_EQ(Sent->Lines().Count(), 1);
    EXPECT_EQ(Sent->Lines()[0].Price(), Price);
    EXPECT_EQ(Sent->Add({{.ArticleID = 5}}, ERepeated::Refuse).size(), 1);
    RunAction(*Sent, "acSendOrder");
    EXPECT_EQ(Service.Orders().first().Times, 1);
}

// Files of all programs bring the same lines. Lines that
// can't be ordered are named with their place in the file.
TEST_F(InternetOrders, FilesOfAllKindsAreRead)
{
    const auto Write = [&](const QString& Name, const QByteArray& Text) {
        QFile File(Folder.filePath(Name));
        EXPECT_TRUE(File.open(QFile::WriteOnly));
        File.write(Text);
        return File.fileName();
    };
    TOrderFile Own{.SupplierID = 3, .SupplierName = "А & Б"};
    Own.Lines = {{.ArticleID = 1, .Code = "100001", .Quantity = 2},
                 {.ArticleID = 3, .Code = "100003", .Quantity = 4}};
    const QString Packet = Folder.filePath("a.ordf"), Service = Folder.filePath("a.wsordf");
    WriteDataPacket(Packet, Own, false);
    WriteServiceOrder(Service, Own);
    const QString Site = Write(
        "ORDER_1.XML",
        "<Document-Order>\r\n<Order-Header><Remarks>A & B</Remarks><OrderNZOK>0</OrderNZOK>"
        "</Order-Header><Order-Lines><Line><Line-Item><EAN>100001</EAN><ItemDescription>A & B</ItemDescription>"
        "<OrderedQuantity>2.000</OrderedQuantity></Line-Item></Line><Line><Line-Item><EAN>100003</EAN>"
        "<OrderedQuantity>3,5</OrderedQuantity></Line-Item></Line></Order-Lines></Document-Order>");
    for (const QString& FileName : {Packet, Service, Site}) {
        const TOrderFile Read = ReadAnyOrder(FileName);
        ASSERT_EQ(Read.Lines.size(), 2u) << FileName.toStdString();
        EXPECT_EQ(Read.Lines[1].Code, "100003");
        EXPECT_EQ(Read.Lines[1].Quantity, 4);
        EXPECT_EQ(Read.Store, dkFreeSale);
    }

    const TOrderFile Odd = ReadAnyOrder(Write(
        "b.ordxn",
        R"(<?xml version="1.0"?><DATAPACKET><ROWDATA><ROW ArticleID="CF141" QuantityOrdered="2" OrderIndex="2000000000"/>
            <ROW ArticleID="100002" QuantityOrdered="abc"/><ROW ArticleID="" QuantityOrdered="1"/>
            <ROW ArticleID="100003" QuantityOrdered="1000000000"/></ROWDATA></DATAPACKET>)"));
    ASSERT_EQ(Odd.Lines.size(), 1u);
    EXPECT_EQ(Odd.Store, dkNZOK);
    EXPECT_EQ(Odd.Lines[0].NZOKCode, "CF141");
    EXPECT_LT(Odd.Lines[0].Order, 10);
    EXPECT_EQ(Odd.Unreadable.size(), 3);
    EXPECT_REFUSAL(ReadAnyOrder(Write("c.ordf", "<DATAPACKET><ROWDATA><ROW Arti")),
                   "Невалиден файл за импортиране на заявка");
}

} // namespace
