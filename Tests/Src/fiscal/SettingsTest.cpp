#include "Library/Controls/ValueControls.h"
#include "Platform/values/Errors.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/devices/EltradeFiscalPrinterUtils.h"
#include "Src/fiscal/devices/PaymentCodes.h"
#include "Src/fiscal/wire/FiscalLogs.h"
#include "Src/fiscal/WorkstationSettings.h"
#include "Src/settings/SettingsWindows.h"
#include "Tests/Peers/desk/Wire.h"
#include "Tests/Peers/fiscal/PseudoTerminal.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/SettingsFolder.h"

#include <gmock/gmock-matchers.h>

#include <thread>

TEST(FiscalSettings, FollowTheChosenDevice)
{
    const struct {
        int Option;
        TFiscalDeviceType Family;
        bool HasKeyPad;
        const char* Password;
        int StornoOperator;
    } Cases[] = {{0, dtDatecs, false, "5829", 1}, {1, dtEltrade, false, "", 1},
                 {2, dtDatecs, false, "7316", 1}, {3, dtDatecs, true, "1", 1},
                 {4, dtDaisy, false, "1", 20},    {5, dtTremol, false, "7316", 1},
                 {6, dtDatecsX, false, "1", 1},   {99, dtDatecs, false, "5829", 1}};
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Option);
        bool HasKeyPad = !Case.HasKeyPad;
        EXPECT_EQ(N18DeviceTypeToFamily(Case.Option, HasKeyPad), Case.Family);
        EXPECT_EQ(HasKeyPad, Case.HasKeyPad);
        FDComSettings() = {};
        FDOptions().N18FDDeviceType = Case.Option;
        SetDefaultFDOperators();
        EXPECT_EQ(FDComSettings().OperatorPassword, Case.Password);
        EXPECT_EQ(FDComSettings().SaleCorOperatorNumber, Case.StornoOperator);
    }
    FDOptions() = {};
}

TEST(FiscalSettings, AreTheWorkstations)
{
    const TSettingsFolder Folder;
    const auto Options = OpenAppOptions();
    Options->SetN18FDDeviceType(4);
    InstallFiscalSettings();
    EXPECT_EQ(FDOptions().N18FDDeviceType, 4);
    Options->SetN18LogFPCommands(true);
    Options->TakeEffect();
    EXPECT_TRUE(FDOptions().N18LogFPCommands);
    FDOptions() = {};
}

TEST(FiscalSettings, AreTriedBeforeTheyAreSaved)
{
    ConnectSettings();
    InstallMessages();
    TSettingsFolder Folder;
    const auto Options = OpenAppOptions();
    InstallFiscalSettings();
    const TWire Wire("tremol", dtTremol);
    const TFiscalDeviceComSettings InUse = FDComSettings();
    TAnswers Answers;
    Answers.Do([&](TForm& Form) {
        for (const int DeviceType : {0, 2, 5}) {
            Find<TDVCombo>(Form, "N18FDDeviceType")->SetValue(DeviceType);
            if (DeviceType == 5)
                Answers.Click("OK");
            Find<QAction>(Form, "acCheckFiscalDevice")->trigger();
        }
        Form.CloseWith(mrCancel);
    });
    Options->Execute();
    EXPECT_EQ(Folder.Told,
              QStringList({"Изберете фискално устройство.",
                           "Грешка при получаването на данни от фиск. устройство!\r\n"
                           "Проверете дали устройството е включено и свързано към COM1, и дали в "
                           "Локални настройки е избран неговият вид."}));
    EXPECT_TRUE(
        Answers.Seen().last().startsWith("Статус на фиск. устройство: ОК!\nSN / ФМ: DT000001 / 02000001"));
    EXPECT_EQ(FDComSettings().DeviceType, InUse.DeviceType);
    FDOptions() = {};
}

TEST(FiscalSettings, ChooseHowADaisyDeviceWritesItsClock)
{
    const QDateTime Time(QDate(2024, 7, 31), QTime(10, 0));
    EXPECT_EQ(FiscalPrinter(dtDaisy).ParseDateTime("31-07-24 10:00:00"), Time);
    FDOptions().N18UseDaisyDateTimeFormat2 = true;
    EXPECT_EQ(FiscalPrinter(dtDaisy).ParseDateTime("31.07.24 10:00:00"), Time);
    EXPECT_FALSE(FiscalPrinter(dtDaisy).ParseDateTime("31-07-24 10:00:00").isValid());
    FDOptions() = {};
}

TEST(FiscalStatus, NamesItsBitsAndFaults)
{
    EXPECT_EQ(FormatStatusBits({}), "(0,0,0,0,0,0)");
    EXPECT_EQ(FormatStatusBits({0x04, 0, 0, 0, 0x20}), "(0.2, 4.5)");
    EXPECT_EQ(TEltradeFiscalPrinter::GetStatusBitText(3, 6), "Състояние на Sw7.");
    EXPECT_REFUSAL(TEltradeFiscalPrinter::GetStatusBitText(6, 0), "No such status bit");

    TWire Wire("datecs-x", dtDatecsX);
    Wire.Device->IsPaperOut = true;
    EXPECT_EQ(Wire.Printer.OpenDrawer().ErrorText, "Свършила е хартията.");
}

TEST(FiscalLogs, HoldEveryFrameButNoPassword)
{
    QTemporaryDir Folder;
    FDOptions().ProgramFolder = Folder.path();
    FDOptions().N18LogFPCommands = FDOptions().N18LogFPCommandsExt = true;
    QStringList Commands;
    LogCommandResult("open fiscal", true, {}, Commands);
    LogCommandResult("close fiscal", false, "Няма хартия", Commands);
    SaveCommandLog("DT/000001", Commands);
    QFile CommandLog(Folder.filePath("FPLog/DT000001.err.log"));
    ASSERT_TRUE(CommandLog.open(QIODevice::ReadOnly));
    EXPECT_THAT(CommandLog.readAll().toStdString(),
                testing::StartsWith("open fiscal -> ok\r\nclose fiscal -> error: "));

    const TReceiptOpening Opening{.OperatorNumber = 5, .Password = "5829", .UNP = "DT000001-0001-0000007"};
    TFiscalDeviceStornoSettings Storno;
    Storno.StDateTime = QDateTime(QDate(2024, 7, 31), QTime(10, 0)); // no part of it looks like the password
    for (const char* Family : {"datecs", "datecs-keypad", "datecs-x"}) {
        const bool IsX = Family == std::string("datecs-x");
        TWire Wire(Family, IsX ? dtDatecsX : dtDatecs);
        TReceiptNumbers Numbers;
        Wire.Printer.OpenFiscalReceipt(Opening, Numbers);
        Wire.Printer.OpenStornoReceipt(Opening, 1, Storno, Numbers);
        EXPECT_TRUE(Wire.Sent[0].contains("5829") && Wire.Sent[1].contains("5829"));
    }
    QByteArray Frames;
    for (const QString& Name : QDir(Folder.filePath("FPLog")).entryList({"FPCLog_*.log"})) {
        QFile Log(Folder.filePath("FPLog/" + Name));
        ASSERT_TRUE(Log.open(QIODevice::ReadOnly));
        Frames += Log.readAll();
    }
    EXPECT_TRUE(Frames.contains("Sent Type/Data : 30 (48) -> 5,*,1,DT000001-0001-0000007\r\n"))
        << Frames.toStdString();
    EXPECT_FALSE(Frames.contains("5829") || Frames.contains("35 38 32 39"));
    FDOptions() = {};
}

// Uses the real port with a device that is silent for a while. A window's timer must go on.
TEST(FiscalPort, KeepsTheProgramAliveWhileADeviceThinks)
{
    FDComSettings() = {};
    FDComPortMaker() = [](const QString& Name, int BaudRate) {
        return std::make_unique<TSerialPort>(Name, BaudRate);
    };
    TPseudoTerminal Terminal;
    const auto Device = MakeSimulatedDevice("datecs");
    Device->Till.Open(TTill::Sale, {});
    std::thread Server([&] { Terminal.Serve(*Device); });
    qputenv("COM1", Terminal.Path().toLocal8Bit());
    TTransactionStatus Transaction;
    EXPECT_TRUE(FiscalPrinter(dtDatecs).GetFiscalTransactionStatus(false, Transaction));
    EXPECT_TRUE(Transaction.IsOpen);
    Terminal.Stop();
    Server.join();

    int Ticks = 0;
    TFiscalResult Second;
    QTimer Timer;
    QObject::connect(&Timer, &QTimer::timeout, [&] {
        if (++Ticks == 1)
            Second = FiscalPrinter(dtDatecs).OpenDrawer();
    });
    Timer.start(20);
    EXPECT_EQ(FiscalPrinter(dtDatecs).OpenDrawer().ErrorText,
              "Грешка при получаването на данни от фиск. устройство!");
    EXPECT_GT(Ticks, 5);
    EXPECT_EQ(Second.ErrorText, "Фискалното устройство изпълнява друга операция. Опитайте отново след нея.");

    const auto Failure = [] { return FiscalPrinter(dtDatecs).OpenDrawer().ErrorText.toStdString(); };
    TSerialPort Other("COM1", 9600);
    Other.Open();
    EXPECT_THAT(Failure(), testing::HasSubstr("COM1 е зает от друга програма"));
    FDComSettings().ComPort = "/dev/no-such-port";
    EXPECT_THAT(Failure(), testing::HasSubstr("не може да бъде отворен"));
}
