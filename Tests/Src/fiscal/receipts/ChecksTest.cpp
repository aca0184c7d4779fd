#include "Platform/db/DatabaseError.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/communicator/DevicePayments.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/documents/VoidLog.h"
#include "Src/fiscal/records/Operators.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Tests/Src/fiscal/receipts/Counter.h"

#include <ibase.h>
#include <thread>

using testing::HasSubstr;

namespace {

using DeviceClock = TDeviceTest;
ON_EVERY_FAMILY(DeviceClock);

class DeviceChecks : public TCounterTest {
protected:
    QString NewNumber(int UserID = 7)
    {
        TN18Document New;
        EXPECT_TRUE(AssignN18DocumentUNP(New, UserID));
        return New.N18UNP();
    }

    TCashDesk Desk;
};

} // namespace

TEST_F(DeviceChecks, ALostDatabaseIsNotToldAsAFaultOfTheDevice)
{
    const auto Lose = [] { throw EDatabaseError("Връзката прекъсна.", "server", isc_net_read_err, -902); };
    EXPECT_THROW(ShowingN18Errors(Lose), EDatabaseError);
    Answers.CloseWith(mrOk);
    EXPECT_THROW(ShowingN18Errors(Lose, "Бонът е отпечатан."), EDatabaseError);
    EXPECT_THAT(Answers.Last(), HasSubstr("Бонът е отпечатан."));
}

TEST_F(DeviceChecks, WhoeverKeepsTheUniqueNumbersLockedCanBeCutOff)
{
    TDatabase Dead;
    Dead.Connect(Pharmacy.Path());
    TTransaction Holding(Dead);
    QueueForLocks(Holding, {lkFiscalDevices});
    Answers.CloseWith(mrOk);
    Answers.Click("Disconnect");
    TN18Document Refused;
    EXPECT_FALSE(AssignN18DocumentUNP(Refused, 7));
    EXPECT_FALSE(NewNumber().isEmpty());
}

TEST_P(DeviceClock, IsLeftOrSetOrSetAfterTwoAnswers)
{
    const auto Behind = [&] { return Till.Clock().secsTo(N18Now()); };
    const auto Check = [&](int Seconds, const QStringList& Clicks = {}) {
        Till.SetClock(N18Now().addSecs(-Seconds));
        for (const QString& Click : Clicks)
            Answers.Click(Click);
        return CheckN18DeviceBeforeSale();
    };
    EXPECT_TRUE(Check(30));
    EXPECT_NEAR(Behind(), 30, 2);
    EXPECT_TRUE(Check(GetParam() == "tremol" ? 122 : 62)); // Tremol's clock tells only minutes
    EXPECT_NEAR(Behind(), 0, 2);
    EXPECT_TRUE(Check(-70));
    EXPECT_NEAR(Behind(), 0, 2);

    EXPECT_FALSE(Check(3 * 3600, {"OK", "Cancel", "OK"}));
    EXPECT_THAT(Answers.Last(), HasSubstr("Синхронизирането на дата и час е отказано!"));
    EXPECT_NEAR(Behind(), 3 * 3600, 2);
    EXPECT_TRUE(Check(-3 * 3600, {"OK", "OK"}));
    EXPECT_NEAR(Behind(), 0, 2);

    Desk.Device->IsClockSet = false;
    EXPECT_TRUE(Check(0, {"OK", "OK"}));
    EXPECT_TRUE(Desk.Device->IsClockSet);

    for (const int Seconds : {3600, 3 * 24 * 3600}) {
        Till.SetClock(N18Now());
        const QScopedValueRollback<std::function<QDateTime()>> Ahead(
            ProgramClock, [=] { return QDateTime::currentDateTime().addSecs(Seconds); });
        Answers.Click("OK");
        EXPECT_FALSE(CheckN18DeviceBeforeSale());
        EXPECT_THAT(Answers.Last(), HasSubstr("Часовникът на този компютър е грешен"));
    }
    EXPECT_NEAR(Behind(), 0, 2);

    Till.SetClock(N18Now().addSecs(-600));
    Till.Open(TTill::Service, {});
    EXPECT_TRUE(CheckN18DeviceBeforeSale()) << "an open receipt doesn't keep the clock from being set";
    EXPECT_NEAR(Behind(), 0, 2);
}

TEST_F(DeviceChecks, SayWhatIsMissing)
{
    const std::pair<std::function<void()>, const char*> Cases[] = {
        {[] { Change("UPDATE N18_FISCAL_DEVICE SET FM_NUMBER = 'former'"); }, "настройки на оператора"},
        {[] { Change("UPDATE N18_FISCAL_DEVICE SET SALE_OPERATOR_ID = '1', SALE_COR_OPERATOR_ID = ''"); },
         "настройки на оператора"},
        {[&] { Desk.PullOut(); }, "свързано към COM1"},
        {[] { AppOptions->SetN18WorkStationID(0); }, "настройки за работно място"},
        {[] { Change("DELETE FROM N18_WORKSTATION"); }, "Не са открити данни за работни места"},
        {[] { AppOptions->SetN18FDDeviceType(0); }, "Не е указан тип"},
        {[] { AppOptions->SetN18FiscalDeviceConnected(false); }, "настройки за свързаност"},
    };
    for (const auto& [Spoil, Expected] : Cases) {
        Spoil();
        Answers.Click("OK");
        EXPECT_FALSE(CheckN18DeviceBeforeSale());
        EXPECT_THAT(Answers.Last(), HasSubstr(Expected));
    }
    N18Mode = false;
    EXPECT_TRUE(CheckN18DeviceBeforeSale() && CheckN18DeviceConnection());
}

TEST_F(DeviceChecks, AUsersOwnOperatorReplacesTheDevicesAndIsNotStoredInTheClear)
{
    TN18FDUserSettings Own;
    Own.LoadForUserAndDevice(GetCurrentUserID(), 1);
    for (const char* Password : {"1111", "2468"}) {
        Own.SetSaleOperatorPassword(Password);
        Own.Save();
    }
    EXPECT_FALSE(
        GetQueryValue("SELECT SALE_OPERATOR_PASSWORD FROM N18_FD_USER_SETTINGS").toString().contains("2468"));
    Desk.Device->Password = "2468";
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(FDComSettings().SaleCorOperatorPassword, "7316");
}

TEST_F(DeviceChecks, NumbersCountOnRoundAndAcrossFiscalMemories)
{
    Change("UPDATE N18_FISCAL_DEVICE SET SALE_NO = 9999999");
    EXPECT_EQ(NewNumber(), "DT000001-0007-9999999");
    EXPECT_EQ(NewNumber(12345), "DT000001-12345-0000001");
    Change("UPDATE N18_FISCAL_DEVICE SET FM_NUMBER = 'replaced'");
    EXPECT_EQ(NewNumber(), "DT000001-0007-0000002");
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM N18_FISCAL_DEVICE"), 2);

    TN18Document Note;
    Note.SetN18DocumentType(dtSaleCor);
    EXPECT_TRUE(AssignN18DocumentUNP(Note, 7, -1));
    EXPECT_EQ(Note.N18UNP(), "OO000000-0000-0000000");
    EXPECT_EQ(NewNumber(), "DT000001-0007-0000003");

    Desk.PullOut();
    Answers.Click("OK");
    EXPECT_FALSE(AssignN18DocumentUNP(Note, 7));
    EXPECT_THAT(Answers.Last(), HasSubstr("Грешка при генерирането на УНП:"));
}

TEST_F(DeviceChecks, TwoWorkstationsNeverDrawOneNumber)
{
    Change("UPDATE N18_FISCAL_DEVICE SET SALE_NO = 42");
    Module.MainDatabase.PatienceSeconds = 10; // the server counts whole seconds: one may be over at once
    TTransaction& Other = Pharmacy.Transaction();
    FirstValue(Other, "SELECT ID FROM LOCKS WHERE ID = 28 WITH LOCK");
    Execute(Other, "UPDATE N18_FISCAL_DEVICE SET SALE_NO = 43"); // this workstation has drawn 42
    std::jthread Finishing([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        Other.Commit();
    });
    EXPECT_EQ(NewNumber(), "DT000001-0007-0000043");
}

TEST_F(DeviceChecks, ADeletedLineAndItsAbandonedSaleShareOneVoidHeader)
{
    TN18Document First, Second;
    for (TN18Document* Each : {&First, &Second})
        ASSERT_TRUE(AssignN18DocumentUNP(*Each, 12345));
    const TVoidLine Line{1, "Аспирин", 3, 0, 4, 10, 12, Lv(10.8), 20};
    LogN18Void(First, 11, {Line});
    LogN18Void(First, 11, {Line, TVoidLine()});
    LogN18Void(Second, 11, {});
    EXPECT_EQ(FillStringsFromQuery(R"(SELECT COUNT(I.ID) LOGGED
                                      FROM N18_VOID_SALE V
                                      LEFT JOIN N18_VOID_SALE_ITEM I ON I.N18_VOID_SALE_ID = V.ID
                                      GROUP BY V.ID)",
                                   "LOGGED"),
              (QStringList{"2", "0"}));
    EXPECT_EQ(
        GetQueryValue(
            "SELECT ATOMIC_FACTOR || ' ' || DISCOUNT_AMOUNT || ' ' || VAT_AMOUNT FROM N18_VOID_SALE_ITEM"),
        "1 1.2000 1.8000");
}

TEST_F(DeviceChecks, CashThatIsNotThereCannotBeTakenOut)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    Desk.Device->IsJournalEnding = true;
    EXPECT_THAT(FPServiceAmount(5).toStdString(), HasSubstr("Край на КЛЕН")) << "it was put in all the same";
    EXPECT_THROW(FPServiceAmount(-6), EFiscalDevice);
}

TEST(DeviceDialects, TremolMayTellItsTimeInFourWaysAndBeBusyBeforeItAnswers)
{
    TWire Wire("tremol", dtTremol);
    for (const char* Text :
         {"26-12-2026 10:15", "26-12-26 10:15", "26-12-2026 10:15:00", "26-12-26 10:15:00"})
        EXPECT_EQ(Wire.Printer.ParseDateTime(Text), QDateTime(QDate(2026, 12, 26), QTime(10, 15))) << Text;
    Wire.Spoil = [](const QByteArray& Reply) { return Reply.size() > 1 ? "\x0E\x0E" + Reply : Reply; };
    EXPECT_TRUE(Wire.PrintReceipt({}));
}

TEST(DeviceDialects, DatecsXTellsItsItemsApartFromItsReceiptsNumber)
{
    TWire Wire("datecs-x", dtDatecsX);
    for (int Report = 0; Report < 5; ++Report)
        Wire.Device->Till.Report(false);
    ASSERT_TRUE(Wire.PrintReceipt({}));
    TTransactionStatus Transaction;
    ASSERT_TRUE(Wire.Printer.GetFiscalTransactionStatus(false, Transaction));
    EXPECT_EQ(Transaction.ItemCount, 2);
}

TEST(DeviceDialects, EachPaymentThatAFamilyTellsApartIsOfferedOnce)
{
    EXPECT_EQ(GetFDPaymentIndexList(dtDaisy, false), QList({0, 1, 4, 5, 6, 7, 8}));
    EXPECT_EQ(GetFDPaymentIndexList(dtDatecs, true), QList({0, 1, 3, 4, 13, 14}));
}
