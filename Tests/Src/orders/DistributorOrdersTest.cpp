#include "Library/messages/WaitForm.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/orders/distributor/DeliveryFiles.h"
#include "Src/orders/distributor/DistributorChannel.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/DistributorTalk.h"
#include "Src/orders/distributor/KeptOrder.h"
#include "Src/orders/distributor/Routes.h"
#include "Src/orders/distributor/SendOrders.h"
#include "Src/orders/distributor/SplitOrders.h"
#include "Src/orders/internet/DistributorOrder.h"
#include "Src/orders/internet/DistributorStockCheck.h"
#include "Src/orders/Orders.h"
#include "Tests/Peers/orders/OrderServer.h"
#include "Tests/Support/ImpatientUser.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/OrdersFolder.h"
#include "Tests/Support/ShownForms.h"
#include "Tests/Support/Windows.h"

#include <QApplication>
#include <QDir>
#include <QListWidget>

namespace {

class DistributorOrders : public TOpenPharmacyTest {
protected:
    DistributorOrders()
    {
        QFile::remove(KeptOrderFile());
        General.SetAUTOMATIC_ORDER_ADDRESS(TOrderServer::FirstAddress);
        General.SetAUTOMATIC_ORDER_PASS(TSecret("parola"));
        General.Save();
        Change("UPDATE SUPPLIER SET PHARMACY_CODE = '4711' WHERE STICKER = 'LA'");
        ChangeDatabase({}, [this] { WriteEnvVar("ListenerPort", Peer.Port()); });
        AppOptions->SetTCPClientCommonReadTimeOut(1500);
        AppOptions->SetTcpMaxConnAttsCount(2);
        AppOptions->SetTcpConnAttsSleepInt(10);
        Order.Keep = [this] { KeepOrder(Order, KeptOrderFile()); };
        Order.SupplierID = There("SELECT ID FROM SUPPLIER WHERE STICKER = 'LA'").toInt();
    }
    ~DistributorOrders() override
    {
        QFile::remove(KeptOrderFile());
        EXPECT_EQ(Peer.Complaints(), QStringList());
    }

    static QStringList Files()
    {
        return QDir(TAppOptions::OrdersFolder()).entryList(QDir::Files, QDir::Name);
    }

    void AddLine(const QString& Code, int Ordered)
    {
        TOrderLine& Line = Order.Lines().Add();
        Line.Offer.Code = Code;
        Line.Offer.Name = "Стока\t" + Code;
        Line.Ordered = Ordered;
    }

    const TOrdersFolder Folder;
    TOrderServer Peer;
    TInternetOrder Order;
    TDistributorChannel Channel;
};

} // namespace

TEST_F(DistributorOrders, GoAsAFileAndComeBackAsADelivery)
{
    AddLine("100007", 3);
    AddLine("100008", 1);
    Order.Delivery = LocalDateTime(QDate(2025, 3, 4), QTime(16, 30));
    Order.SpecialFormNo = "77";
    Peer.SoldOut = {"100008"};
    Answers.Click("Yes");
    const TOrderAnswer Answer = Channel.Send(Order);

    ASSERT_EQ(Peer.Orders().size(), 1);
    const QString Name = Peer.Orders().firstKey();
    const QStringList Sent = Peer.Orders().first().Lines;
    EXPECT_EQ(Sent.mid(9),
              QStringList({"010\t1\t0", "012\t4711", "013\t04.03.2025 16:30", "014\t77",
                           "011\t100007\t\tСтока 100007\t3\t\t\t", "011\t100008\t\tСтока 100008\t1\t\t\t"}));
    EXPECT_EQ(Answer.Document.size(), 1);
    EXPECT_EQ(Files(), QStringList({Name, Name.chopped(4) + "_OTKAZI.TXT"}));
    EXPECT_EQ(AppOptions->AutoOrderFilesCheckNo(), 1);

    const auto Today = Channel.OrderedToday(Order);
    ASSERT_EQ(Today.size(), 2U);
    EXPECT_EQ(Today[0].Ordered, 3);
    EXPECT_NE(NewOrderFileName(dkFreeSale), Name);

    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Form.objectName(), "AutoDeliveryCheckDialogForm");
        const TDataSet& Listed = *Find<TGrid>(Form, "dgrFiles")->DataSet();
        EXPECT_EQ(Listed.KnownRows(), 1);
        EXPECT_EQ(Listed.Value(0, "TYPE").toInt(), 1);
        Form.close();
    });
    CheckInternetOrder();
}

// The server hands out each delivery only once.
TEST_F(DistributorOrders, TellWhichDeliveryCouldNotBeKept)
{
    AddLine("100007", 3);
    Answers.Click("Yes");
    Channel.Send(Order);
    const QString Blocked = QDir(TAppOptions::OrdersFolder()).filePath("0005000001.S$$");
    QDir().mkpath(Blocked + "/x"); // a folder, so that no file can have this name
    Answers.Click("OK");
    bool IsFinished = false;
    CheckDeliveriesInBackground({}, [&](const QStringList& Files) { IsFinished = Files.isEmpty(); });
    EXPECT_TRUE(QTest::qWaitFor([&] { return IsFinished; }));
    EXPECT_TRUE(Answers.Seen().last().contains("0005000001")) << Answers.Last();
}

// A user who doesn't wait for the server can go on selling, and is still told of the files.
TEST_F(DistributorOrders, BringFilesToWhoeverDoesNotWaitForThem)
{
    Peer.Fail(TOrderServer::EFault::SilentAfter);
    AppOptions->SetTCPClientCommonReadTimeOut(60000);
    QElapsedTimer Waited;
    Waited.start();
    {
        const TImpatientUser User;
        EXPECT_THROW(CheckInternetOrder(), EAbort);
    }
    EXPECT_LT(Waited.elapsed(), 30000);
    Answers.Click("OK");
    Peer.EndSilence();
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return Answers.Last().find("поискайте ги отново") != std::string::npos; }, 15000));
}

// The program ends, or the user closes the window, before the server has confirmed the order.
TEST_F(DistributorOrders, AreAskedForBeforeTheyGoAgain)
{
    AddLine("100007", 3);
    Peer.Fail(TOrderServer::EFault::SilentAfter);
    Peer.AnswerStatus({0});
    AppOptions->SetTcpMaxStsCodeRfrshAttsCount(2);
    AppOptions->SetTcpStsCodeRfrshAttsSleepInt(60000);
    {
        QTimer User; // the user gives up while the server still works
        User.start(10);
        QObject::connect(&User, &QTimer::timeout, [this] {
            auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
            if (Wait && !Peer.Orders().isEmpty())
                Wait->acCancel->Execute();
        });
        Answers.Click("Yes");
        EXPECT_THROW(Channel.Send(Order), ENoAnswer);
    }

    TInternetOrder Opened;
    ReadKeptOrder(KeptOrderFile(), Opened);
    EXPECT_EQ(Opened.UnderWay, Peer.Orders().firstKey());
    ASSERT_EQ(Opened.Lines().Count(), 1);
    EXPECT_TRUE(Channel.OrderedToday(Opened).empty());

    Opened.Lines()[0].Ordered = 5; // two more than were sent
    EXPECT_THROW(Channel.Send(Opened), ERefused);
    EXPECT_EQ(Opened.Lines()[0].Ordered, 2);
    EXPECT_EQ(Peer.Orders().size(), 1);
    EXPECT_EQ(Peer.Orders().first().Times, 1);
}

// The user must be able to go on selling at that till.
TEST_F(DistributorOrders, AreGivenUpWhileTheServerKeepsSilent)
{
    AddLine("100007", 3);
    Peer.Fail(TOrderServer::EFault::SilentAfter);
    AppOptions->SetTCPClientCommonReadTimeOut(5000);
    QElapsedTimer Waited;
    Waited.start();
    {
        QTimer User;
        User.start(10);
        QObject::connect(&User, &QTimer::timeout, [this] {
            auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
            if (Wait && Wait->acCancel->isVisible() && !Peer.Orders().isEmpty())
                Wait->acCancel->Execute();
        });
        Answers.Click("Yes");
        EXPECT_THROW(Channel.Send(Order), ENoAnswer);
    }
    EXPECT_LT(Waited.elapsed(), 4000);
    EXPECT_EQ(Order.UnderWay, Peer.Orders().firstKey());
    Channel.Send(Order);
    EXPECT_EQ(Peer.Orders().first().Times, 1);
}

// Without the file nobody knows what was in the order.
TEST_F(DistributorOrders, AreNotSentAgainWhereTheirFileIsGone)
{
    AddLine("100007", 3);
    StartOrder(Order);
    AddLine("100008", 1);
    Channel.Send(Order);
    Order.UnderWay = Peer.Orders().firstKey(); // as if the answer was lost
    ASSERT_TRUE(QFile::remove(OrderFilePath(Order.UnderWay)));
    EXPECT_THROW(Channel.Send(Order), ERefused);
    EXPECT_EQ(Peer.Orders().size(), 1);
    EXPECT_EQ(Order.UnderWay, "");
}

TEST_F(DistributorOrders, StayWhenTheyAreNotTaken)
{
    AddLine("100007", 3);
    Peer.Fail(TOrderServer::EFault::Refusing);
    Answers.Click("Yes");
    EXPECT_THROW(Channel.Send(Order), ERefused);
    EXPECT_EQ(Files(), QStringList());
    EXPECT_EQ(Order.UnderWay, "");
    EXPECT_EQ(Order.Lines().Count(), 1);

    General.SetAUTOMATIC_ORDER_ADDRESS("");
    EXPECT_REFUSAL(TDistributorTalk("..."),
                   "Липсва адресът на сървъра за заявки"); // fails at once, without ten attempts
    EXPECT_FALSE(DistributorChannelBusy);
}

TEST_F(DistributorOrders, BeyondALimitBeginTheNext)
{
    const TOrderLimits Limits{.IsOn = true, .Lines = 3, .Sum = Currency(100)};
    const auto Add = [&](int Code, int Cents) {
        const Currency Price = Currency::FromUnits(Cents * 100);
        if (!HasRoom(Order.Lines(), Limits, Price))
            StartOrder(Order);
        AddLine(QString::number(Code), 1);
        Order.Lines()[Order.Lines().Count() - 1].Offer.Price = Price;
    };
    const auto Sizes = [&] {
        QStringList Sizes;
        for (const auto& Lines : Order.Orders)
            Sizes += QString::number(Lines->Count());
        return Sizes.join(' ') + QString(" shown %1").arg(Order.Shown);
    };
    for (int Cents : {3333, 3333, 3334, 1, 9499, 501, 20000})
        Add(100 + Cents, Cents);
    EXPECT_EQ(Sizes(), "3 2 1 1 shown 3");

    MoveLines(Order, {&Order.Lines()[0]}, -1); // the last order loses its only line and disappears
    EXPECT_EQ(Sizes(), "3 2 1 1 shown 3");
    Order.Shown = 1;
    MoveLines(Order, {&Order.Lines()[0], &Order.Lines()[1]}, 0);
    EXPECT_EQ(Sizes(), "5 1 1 shown 1");
    MergeOrders(Order);
    EXPECT_EQ(Sizes(), "7 shown 0");
}

TEST_F(DistributorOrders, LeaveTheWindowOneByOne)
{
    for (const char* Code : {"1", "2", "3"}) {
        if (Order.Lines().Count() > 0)
            StartOrder(Order);
        AddLine(Code, 1);
    }
    Peer.Fail(TOrderServer::EFault::Refusing, 2); // refuses the first order both times
    Answers.Click("OK");
    EXPECT_FALSE(SendOrders(Order, Channel, ESendMode::All));
    EXPECT_EQ(Peer.Orders().size(), 2);
    ASSERT_EQ(Order.Orders.size(), 1U);
    EXPECT_EQ(Order.Lines()[0].Offer.Code, "1");
    EXPECT_NE(Answers.Seen().last().indexOf("ЗАЯВКА No.1"), -1);
}

// The distributor has an ordering service, too. Orders from the window with its catalogue go the same way.
TEST_F(DistributorOrders, GoToHisServerFromEitherWindow)
{
    Change("UPDATE WS_ORDER_SETTINGS SET LAST_NOM_UPDATE_DATE = CURRENT_TIMESTAMP");
    AddLine("100007", 3);
    KeepOrder(Order, KeptOrderFile("AutoOrderWS"));
    TShownForms Shown;
    OpenCataloguedOrder(false);
    ASSERT_EQ(Shown.Forms.size(), 1U);
    Peer.Routes.clear();
    Answers.Do([](TForm& Routes) { RunAction(Routes, "acSendOrder"); });
    for (const char* Answer : {"Yes", "Yes", "OK"}) // no route; send it; it was sent
        Answers.Click(Answer);
    RunAction(*Shown.Forms[0], "acSendOrder");
    EXPECT_EQ(Peer.Orders().size(), 1);
    EXPECT_FALSE(QFile::exists(KeptOrderFile("AutoOrderWS")));
}

// The program may end at any time. Lines that were sent by then must not come back.
TEST_F(DistributorOrders, AreKeptWithoutThoseThatWereSent)
{
    struct TReadingChannel : TDistributorChannel {
        TOrderAnswer Send(TInternetOrder&) override
        {
            if (QFile::exists(KeptOrderFile()))
                ReadKeptOrder(KeptOrderFile(), Kept);
            return {};
        }
        TInternetOrder Kept;
    } Reading;
    for (const char* Code : {"100001", "100002", "100003"}) {
        if (Order.Lines().Count() > 0)
            StartOrder(Order);
        AddLine(Code, 1);
    }
    EXPECT_TRUE(SendOrders(Order, Reading, ESendMode::All));
    ASSERT_EQ(Reading.Kept.Orders.size(), 1U) << "when the last one went";
    EXPECT_EQ(Reading.Kept.Lines()[0].Offer.Code, "100003");
    EXPECT_FALSE(QFile::exists(KeptOrderFile()));
}

// An order can only be asked for at the server to which it was sent.
TEST_F(DistributorOrders, AreAskedForWhereTheyWent)
{
    General.SetAutomaticOrderSecondaryAddress(TOrderServer::SecondAddress);
    General.Save();
    AddLine("100007", 3);
    Order.NoteUnderWay("250303S090507.lib", "127.0.0.9"); // the settings no longer have this server
    Answers.Click("No", "изпратите отново?");
    EXPECT_THROW(Channel.Send(Order), EAbort);
    EXPECT_TRUE(Peer.Orders().isEmpty());

    Order.NoteUnderWay("250303S090507.lib", TOrderServer::FirstAddress);
    Peer.SetFirstDead(true);
    QThread::msleep(100);
    EXPECT_THROW(Channel.Send(Order), ENoAnswer);
    EXPECT_TRUE(Peer.Orders().isEmpty()) << "the second server knows nothing, and gets nothing";
    Peer.SetFirstDead(false);
    QThread::msleep(100);
    Answers.Click("Yes");
    Channel.Send(Order);
    EXPECT_EQ(Peer.Orders().size(), 1);
    EXPECT_EQ(Order.UnderWay, "");
}

TEST_F(DistributorOrders, NameTheirPromotionsUnlessTheyAreOneOfSeveral)
{
    AddLine("100001", 2);
    Order.Lines()[0].Action = 7;
    Order.Lines()[0].TargetAction = 8;
    Order.Lines()[0].Offer.NZOKCode = "CF101"; // for goods that the pharmacy doesn't have
    const auto Line = [&] { return OrderRecords(Order, {}).last(); };
    const QString Short = "011\t100001\t\tСтока 100001\t2", Long = Short + "\t7\t8\t";
    EXPECT_EQ(Line(), Long);
    Order.Orders.push_back(std::make_unique<TOrderLines>());
    EXPECT_EQ(Line(), Short);
    Order.IsProforma = true;
    EXPECT_EQ(Line(), Long);
}

TEST_F(DistributorOrders, AreMarkedWithWhatHeHas)
{
    ConnectOrders();
    General.SetSplitAutoOrder(true);
    General.SetAutoOrderSplitQuantity(2);
    General.Save();
    GeneralOptions->Load();
    Peer.SoldOut = {"100003"};
    TInternetOrderRules Rules{
        .Name = "AutomaticOrderForm", .SupplierID = Order.SupplierID, .SupplierName = "Дистрибутор"};
    Rules.MayBeSeveral = true;
    TInternetOrderForm Form(Rules, std::make_unique<TDistributorChannel>());
    Form.OpenEmpty(dkFreeSale);
    Form.Add({{.Code = "100001"}, {.Code = "100003"}, {.Code = "100005"}}, ERepeated::Refuse);
    ASSERT_EQ(Form.Order().Orders.size(), 2U);
    EXPECT_EQ(Form.Lines().Count(), 1);
    EXPECT_EQ(Find<QListWidget>(Form, "lbOrdersList")->count(), 2);

    TDistributorStockCheck Check(Form, 10);
    const TOrderLines& First = *Form.Order().Orders[0];
    EXPECT_TRUE(QTest::qWaitFor([&] { return First[0].Offer.InStock.has_value(); }));
    EXPECT_EQ(First[0].Offer.InStock, true);
    EXPECT_EQ(First[1].Offer.InStock, false);

    Form.acDelete->Execute(); // the only line of the second order
    EXPECT_EQ(Form.Order().Orders.size(), 1U);
    EXPECT_EQ(Form.Lines().Count(), 2);
    OrderAddOns.clear();
}

TEST(DistributorTours, CloseAsTheGoodsAreLoaded)
{
    const QDate Monday(2025, 3, 3);
    const auto At = [&](int Day, const char* Time) {
        return LocalDateTime(Monday.addDays(Day), QTime::fromString(Time, "hh:mm"));
    };
    const QStringList Routes = {
        "2 - 08:30 - 10:00", "2-10:45-12:00", "3-08:00-10:00", "3-10:00-12:00", "x", "9-1-2"};
    const auto Open = [&](const QDateTime& Now, const TTourRules& Rules) {
        QStringList Found;
        for (const TTour& Tour : PlanTours(Routes, Rules, Monday))
            if (Tour.OrderUntil >= Now && Tour.Delivery < At(2, "00:00"))
                Found += Tour.Delivery.toString("d-hh:mm");
        return Found.join(' ');
    };
    const TTourRules Usual{QTime(21, 0)}, AllNight{QTime(20, 30), true};
    EXPECT_EQ(Open(At(0, "07:30"), Usual), "3-10:45 4-08:00 4-10:00");
    EXPECT_EQ(Open(At(0, "07:30"), AllNight), "3-08:30 3-10:45 4-08:00 4-10:00");
    EXPECT_EQ(Open(At(0, "10:05"), Usual), "3-10:45 4-08:00 4-10:00");
    EXPECT_EQ(Open(At(0, "10:06"), Usual), "4-08:00 4-10:00");
    EXPECT_EQ(Open(At(0, "21:30"), Usual), "4-10:00");
    EXPECT_EQ(Open(At(0, "21:30"), AllNight), "4-08:00 4-10:00");
}

TEST_F(DistributorOrders, BeginWithTheCatalogueWhereThereWasNone)
{
    const TShownForms Shown;
    Change("DELETE FROM TVN_ENV_VARS WHERE VAR_NAME = 'LastArticleOrvelUpdateDate'");
    General.SetLastArticleOrvelUpdateDate({});
    int Downloads = 0;
    const QScopedValueRollback<std::function<void()>> Server(DownloadDistributorCatalogue, [&Downloads] {
        ++Downloads;
        throw EError("Сървърът не отговаря.");
    });
    Answers.Click("OK");
    Answers.Do([](TForm& Parameters) { Parameters.close(); });
    OpenDistributorOrder();
    EXPECT_EQ(Downloads, 1);
}
