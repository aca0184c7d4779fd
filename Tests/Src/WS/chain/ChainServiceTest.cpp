#include "Library/exchange/XMLNodes.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/grid/Grid.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Locks.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/WS/chain/availability/AvailabilityCheck.h"
#include "Src/WS/chain/availability/CentralStore.h"
#include "Src/WS/chain/Chain.h"
#include "Src/WS/chain/service/Loyalty.h"
#include "Src/WS/chain/service/OrderChain.h"
#include "Src/WS/chain/service/PartnerOrders.h"
#include "Src/WS/chain/service/PharmacyOrders.h"
#include "Src/WS/chain/service/PharmacyServer.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QCheckBox>
#include <QScopeGuard>
#include <QSpinBox>
#include <QTest>

class ChainService : public TOpenPharmacyTest {
protected:
    static QString FailureOf(const std::function<void()>& Call)
    {
        try {
            Call();
        } catch (const EError& Error) {
            return Error.Message();
        }
        return "(succeeded)";
    }

    TTestChain Chain;
    const QString Card = "7700000012";
};

TEST_F(ChainService, ValuesTravelAsTheServiceSpellsThem)
{
    TXMLNode Node(TXMLNode::EKind::Element, "a");
    const QDateTime Summer(QDate(2024, 7, 5), QTime(14, 7, 9), Qt::OffsetFromUTC, 3 * 3600);
    SetValues(Node, {{"money", Currency(12.34)},
                     {"share", 5.0},
                     {"flag", true},
                     {"time", Summer},
                     {"utc", Summer.toUTC()},
                     {"none", QDateTime()}});
    const TChainValues Values{Node};
    EXPECT_EQ(Values.Text("money") + " " + Values.Text("share") + " " + Values.Text("flag"), "12.34 5 true");
    EXPECT_EQ(Values.Text("time"), "2024-07-05T14:07:09.000+03:00");
    EXPECT_EQ(Values.Text("utc"), "2024-07-05T11:07:09.000Z");
    EXPECT_TRUE(Values.Text("none").startsWith("1899-12-30T00:00:00.000"));
    EXPECT_EQ(Values.Written("time"), QDateTime(QDate(2024, 7, 5), QTime(14, 7, 9)));
    EXPECT_EQ(Values.Local("time"), Summer);
    EXPECT_FALSE(Values.Written("none").isValid());
    EXPECT_EQ(Values.Integer("money"), -1);
    EXPECT_REFUSAL(Values.Amount("missing"), "Невалиден отговор от услугата");
}

TEST_F(ChainService, EachRefusalIsASentence)
{
    EXPECT_TRUE(CheckLoyaltyCustomerCard(Card).IsActive);
    EXPECT_FALSE(CheckLoyaltyCustomerCard("7700000024").IsActive);
    EXPECT_EQ(Chain.Asked.last(), "checkCustomerCard/7700000024/2201/5");
    EXPECT_EQ(FailureOf([] { CheckLoyaltyCustomerCard("№ 1/2"); }), "Некоректно подадени параметри!");
    EXPECT_EQ(FailureOf([&] {
                  ConvertLoyaltyPointsToDiscount({"7700000024", 1, "А", 5, 1, 0.2});
              }),
              "Картата е неактивна!");
    EXPECT_EQ(FailureOf([&] {
                  ConvertLoyaltyPointsToDiscount({Card, 1, "А", 500, 1, 0.2});
              }),
              "Недостатъчно точки.");

    Chain.Fault = TSimulatedChain::EFault::NoXML;
    EXPECT_EQ(FailureOf(PingLoyaltyService), "Невалиден отговор от услугата!");
    Chain.Fault = TSimulatedChain::EFault::Dead;
    EXPECT_TRUE(FailureOf(PingLoyaltyService).contains("прекъсна връзката"));
    Chain.Fault = TSimulatedChain::EFault::None;
    General.SetLoyaltyProgramPassword(TSecret("old"));
    EXPECT_EQ(FailureOf(PingLoyaltyService), "Неоторизиран достъп!");
    General.WorkingMode.SetWSServerAddress("");
    EXPECT_TRUE(FailureOf(PingLoyaltyService).contains("Няма адрес"));
}

// Callers need the kind of a failure: it tells whether to try again, or to free a lock.
TEST_F(ChainService, FailuresBehindWhatWasBeingDoneKeepTheirKind)
{
    const auto Raised = [](const auto& Error) {
        return [Error] {
            try {
                throw Error;
            } catch (const EError&) {
                RaiseBehind("Проверка: ");
            }
        };
    };
    EXPECT_THROW(Raised(EDatabaseError("Няма връзка", {}, 335544721, -902))(), EDatabaseError);
    EXPECT_THROW(Raised(ELocked(5))(), ELocked);
    EXPECT_THROW(Raised(EHTTPNotSent("Няма мрежа"))(), ENotDone);
    EXPECT_THROW(Raised(EHTTPStatus(401, "Unauthorized"))(), ENotDone);
    EXPECT_EQ(FailureOf(Raised(EChainRefusal("Не", "<error/>"))), "Проверка: Не");
    EXPECT_EQ(FailureOf(Raised(EError("Грешка"))), "Проверка: Грешка");
}

TEST_F(ChainService, PointsAreBookedOnceForEachDocument)
{
    TXMLDocument Sale("loyalty_sale");
    SetValues(*Sale.Root(), {{"id", -1}, {"total_amount", Currency(20.7)}});
    const TGeneratedPoints Preview = GenerateLoyaltyPoints(Card, Sale);
    EXPECT_EQ(std::tuple(Preview.SalePoints, Preview.EventID, Preview.IsActive), std::tuple(20, -1, true));
    SetValues(*Sale.Root(), {{"id", 7}});
    const int Event = GenerateLoyaltyPoints(Card, Sale).EventID;
    EXPECT_EQ(GenerateLoyaltyPoints(Card, Sale).EventID, Event);
    EXPECT_EQ(CheckLoyaltyCustomerCard(Card).Points, 140);

    const TLoyaltyArticles News = GetLoyaltyArticles(Card, {});
    EXPECT_EQ(News.Articles.first().BonusPoints, 50);
    EXPECT_FALSE(GetLoyaltyArticles(Card, News.Version).IsUpdateNeeded);
    const TWSLoyaltyInvCor Issue{9, 1, QDateTime::currentDateTime(), Card, 50, "", 1, "А", {{1, 1, 50}}};
    EXPECT_EQ(ConvertLoyaltyPointsToArticles(Issue).Used, 50);
    EXPECT_EQ(ConvertLoyaltyPointsToArticles(Issue).Points, 90);
}

TEST_F(ChainService, AnOrderGoesToTheStoreAndComesBackAsATransfer)
{
    const TSentPharmacyOrder Sent = SendPharmacyOrder({"бързо & точно", 2, 1, "А", {{1, 10}, {5, 2}}}, 900);
    EXPECT_EQ(Sent.TotalAmount, Currency(12.5));
    const TCentralStorePharmacyOrder Order = GetPharmacyOrderDetails(Sent.OrderID);
    EXPECT_EQ(Order.Remark, "бързо & точно");
    EXPECT_EQ(Order.Items.last().Quantity, 2);
    EXPECT_EQ(Order.OrderDate, QDateTime(QDate(2024, 3, 5), QTime(10, 20, 30)));
    const TChainReply Report = GetPharmacyOrdersReport({}, {});
    ASSERT_EQ(Report.List("items", "pharmacy_order").size(), 1);
    EXPECT_EQ(Report.List("items", "pharmacy_order").front().Integer("order_id"), Sent.OrderID);

    const TCentralTransferInfo Transfer{1, 900, 17, Sent.OrderID, 1, "А", "", {{1, 10, 10, {{33, 10}}}}};
    EXPECT_EQ(ProcessCentralTransfer(ETransferAction::Ship, Transfer).DestDocumentNo, 55);
    const TCentralTransferReply Again = ProcessCentralTransfer(ETransferAction::Ship, Transfer);
    EXPECT_FALSE(Again.IsDone);
    EXPECT_EQ(Again.Messages, QStringList("Заявката вече е обработена."));
    General.WorkingMode.SetWSPassword(TSecret("old"));
    EXPECT_TRUE(FailureOf([&] {
                    ProcessCentralTransfer(ETransferAction::Ship, Transfer);
                }).endsWith("Неоторизиран достъп!"));
}

TEST_F(ChainService, WhatThePharmaciesHaveIsKeptWithTheOrder)
{
    const TOrderChainSites Sites = OrderChainSites();
    EXPECT_EQ(Sites.OrderPharmacyIDs, (QList{17, 18}));
    EXPECT_EQ(Sites.Pharmacies.last().second, "Аптека 18");
    const TOrderChainQuestion Question{{1, 5}, Sites.OrderPharmacyIDs, "2024-03-05 14:07:09.123", 3, {}, {}};
    LoadOrderChainArticlesInfo(Question);
    Change("UPDATE ORDER_CHAIN_INFO SET QUANTITY_ORDERED = 4 WHERE ARTICLE_ID = 5 AND PHARM_ID = 17");
    Chain.Look([](TSimulatedChain& Server) { Server.Stock[5] = 6; });
    LoadOrderChainArticlesInfo(Question);
    EXPECT_EQ(RowsOf("ORDER_CHAIN_INFO WHERE LOCAL_CLIENT_ID = 3 AND MIN_EXPIRY_DATE = '2031-06-30'"), 4);
    EXPECT_EQ(RowsOf("ORDER_CHAIN_INFO WHERE QUANTITY_LEFT1 = 6 AND QUANTITY_ORDERED = 4"), 1);
    DeleteOrderChainInfo(Question.Signature);
    EXPECT_EQ(RowsOf("ORDER_CHAIN_INFO"), 0);
}

TEST_F(ChainService, APartnersOrderIsSoldOnce)
{
    const TPartnerOrder Order = GetPartnerOrder(501);
    EXPECT_EQ(Order.Items.size(), 2);
    EXPECT_EQ(Order.Items.first().UnitSalePrice, Currency(6.8));
    EXPECT_EQ(Order.PartnerCustomer.Name, "Ива Петрова");
    EXPECT_TRUE(Order.Modified);
    EXPECT_NEAR(Order.OrderDate.secsTo(QDateTime::currentDateTime()), 0, 60);
    EXPECT_EQ(GetPartnerOrder(1).OrderID, -1);
    RegisterPartnerOrderSale(77, 501, EPartnerOrderResult::InPart);
    EXPECT_EQ(
        GetPartnerOrders({}, {}).List("partner_orders", "partner_order").front().Integer("order_status_code"),
        2);
    EXPECT_THROW(RegisterPartnerOrderSale(78, 501, EPartnerOrderResult::Whole), EChainRefusal);
}

TEST_F(ChainService, WhatTheChainHasIsToldOnlyToItsOwn)
{
    Chain.Look([](TSimulatedChain& Server) {
        Server.Availability.User = "потребител със 17";
        Server.Availability.Password = "";
    });
    General.WorkingMode.SetWSUserName("потребител със 17");
    General.WorkingMode.SetWSPassword(TSecret());
    TChainServer Server = GetChainServer();
    const TCentralStock Stock = CheckCentralAvailability(Server, {5, 2}, false);
    ASSERT_EQ(Stock.size(), 2);
    EXPECT_EQ(Stock[0].PharmName, "Здраве & Ко");
    EXPECT_EQ(Stock[0].Stores[0].Packs, 7.5);
    EXPECT_EQ(Stock[0].ObjectState, "OFFLINE");
    EXPECT_EQ(CheckCentralAvailability(Server, {5}, true)[0].ObjectState, "OK");

    const auto StatusOf = [&] {
        try {
            CheckCentralAvailability(Server, {5}, false);
        } catch (const EAvailability& Error) {
            return Error.Status;
        }
        return 99;
    };
    const auto Questions = [&] {
        return Chain.Look([](auto& Asked) { return Asked.Availability.Questions; });
    };
    const int Before = Questions();
    Server.UserName = "чужд";
    EXPECT_EQ(StatusOf(), 2);
    EXPECT_EQ(Questions(), Before + 2) << "once more, and no further";
    for (const char* Modulus : {"x", "4", ""}) {
        Chain.Look([&](auto& Asked) { Asked.Availability.Modulus = Modulus; });
        EXPECT_EQ(StatusOf(), -1) << Modulus;
    }
    Chain.Look([&](auto& Asked) { Asked.Availability.Modulus = QByteArray(5000, '9'); });
    EXPECT_EQ(StatusOf(), -1);
}

TEST_F(ChainService, TheAnswerComesBesideTheWorkAndNeverLate)
{
    TForm Window("Прозорец");
    TAction Action("acCheckAvailability", "", "Shift+F1", {}, &Window);
    auto Check = std::make_unique<TAvailabilityCheck>(Action, [] { return TAskedArticle{5, "Сироп"}; });
    EXPECT_EQ(Action.toolTip(), "Проверка на наличност (Shift + F1)");
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Form.windowTitle(), "Наличности - Сироп");
        EXPECT_EQ(Find<TGrid>(Form, "dgrAvailabilityData")->DataSet()->RowCount(), 1);
        Form.CloseWith(mrOk);
    });
    Check->Toggle();
    EXPECT_EQ(Action.toolTip(), "Откажи заявката (Shift + F1)");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Check->IsRunning() && Answers.Seen().size() == 1; }));

    Chain.Fault = TSimulatedChain::EFault::Silent;
    Check->Toggle();
    Check->Toggle();
    EXPECT_FALSE(Check->IsRunning());
    Check->Toggle();
    Check.reset();
    QThread::msleep(300); // both have failed by now, but the program hasn't noticed yet
    Chain.Fault = TSimulatedChain::EFault::None;
    QTest::qWait(300);
}

TEST_F(ChainService, TheCentralStoresGoodsAreKnownHere)
{
    EXPECT_REFUSAL(RefreshCentralAvailableArticles(), "Не е указано ID на обект - Централен");
    General.SetCentralStorePharmID(900);
    RefreshCentralAvailableArticles();
    EXPECT_TRUE(HasCentralAvailability(5, dkFreeSale));
    EXPECT_FALSE(HasCentralAvailability(5, dkNZOK));
    EXPECT_EQ(CentralAvailabilityDate().date(), N18Date());
    Chain.Fault = TSimulatedChain::EFault::NoXML;
    EXPECT_REFUSAL(RefreshCentralAvailableArticles(), "Грешка при извличането на данни");
    EXPECT_TRUE(HasCentralAvailability(5, dkFreeSale));
}

TEST(PharmacyServer, AMessageArrivesWholeOrIsKnownNotTo)
{
    const TComponentProtocol& Protocol = PharmacyServerProtocol();
    TComponent Command = NewPharmacyServerMessage("TVirelanNomActualizationCommand1");
    Command.Values.insert({{"CustomerInfo", QByteArray(100, 'x')},
                           {"PrivateProperties", 100},
                           {"PacketSize", 3},
                           {"Data", QByteArray("abc")},
                           {"Remark", "Нова стока"}});
    const TComponent Read = Protocol.Read(Protocol.Write(Command));
    EXPECT_EQ(Read["Remark"], "Нова стока");
    EXPECT_EQ(Read["NomObjectType"], "notArticle");
    EXPECT_TRUE(IsCustomerInfoComplete(Read) && IsDataComplete(Read));
    Command.Values["PrivateProperties"] = 99;
    Command.Values["PacketSize"] = 0;
    EXPECT_FALSE(IsCustomerInfoComplete(Command) || IsDataComplete(Command));
    EXPECT_EQ(Protocol.Read(Protocol.Write(NewPharmacyServerMessage("TVirelanDynamicResult"))).Class,
              "TVirelanDynamicResult");
}

TEST_F(ChainService, TheSettingsSayWhetherThereIsAChainAndWhoAsksThere)
{
    ConnectChain();
    const auto Disconnect = qScopeGuard([] { SettingsWindows.WorkingMode = {}; });
    General.WorkingMode.Save();
    TSettingsPages Pages({&General}, true);
    Answers.Do([this](TForm& Form) {
        EXPECT_EQ(Find<QLineEdit>(Form, "edWSUserName")->text(), "store");
        Answers.Do([this](TForm& Programme) {
            Answers.CloseWith(mrOk);
            RunAction(Programme, "acTestSettings");
            EXPECT_EQ(Answers.Last(), "ОК!");
            Find<QCheckBox>(Programme, "cbxIsActive")->setChecked(true);
            Find<QLineEdit>(Programme, "edUserName")->setText("друг");
            RunAction(Programme, "acOk");
        });
        RunAction(Form, "acLoyaltyProgram");
        Find<QLineEdit>(Form, "edWSServerAddress")->setText(" chain.example ");
        Find<QSpinBox>(Form, "edCentralStorePharmID")->setValue(901);
        Change("UPDATE PHARMACY_WORKING_MODE SET WS_USER_NAME = 'новият'"); // at another workstation
        RunAction(Form, "acOk");
    });
    SettingsWindows.WorkingMode(Pages);
    EXPECT_EQ(There("SELECT USE_VIRELAN || WS_SERVER_ADDRESS FROM PHARMACY_WORKING_MODE"), "Tchain.example");
    EXPECT_EQ(There("SELECT WS_USER_NAME FROM PHARMACY_WORKING_MODE"), "новият");
    EXPECT_EQ(GetChainServer().Password.Reveal(), "st0re");
    EXPECT_EQ(Pages.Entered("CentralStorePharmID"), 901);
    EXPECT_EQ(There("SELECT VAR_VALUE FROM TVN_ENV_VARS WHERE VAR_NAME = 'LoyaltyProgramUserName'"), "друг");
}
