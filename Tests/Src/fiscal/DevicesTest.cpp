#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Src/fiscal/devices/DatecsXFiscalPrinterUtils.h"
#include "Tests/Peers/desk/Wire.h"

#include <gmock/gmock-matchers.h>

using testing::AllOf;
using testing::HasSubstr;

namespace {

struct TFamily {
    const char* Name;
    TFiscalDeviceType Type;
};

class Devices : public testing::TestWithParam<TFamily> {
protected:
    TWire Wire{GetParam().Name, GetParam().Type};
    TFiscalPrinter& Printer = Wire.Printer;
    TTill& Till = Wire.Device->Till;
    const TReceiptOpening Opening{
        .OperatorName = "Оператор", .Password = "5829", .UNP = "DT000001-0001-0000007"};
};

INSTANTIATE_TEST_SUITE_P(All, Devices,
                         testing::Values(TFamily{"datecs", dtDatecs}, TFamily{"datecs-keypad", dtDatecs},
                                         TFamily{"eltrade", dtEltrade}, TFamily{"daisy", dtDaisy},
                                         TFamily{"tremol", dtTremol}, TFamily{"datecs-x", dtDatecsX}),
                         [](const auto& Case) { return QString(Case.param.Name).remove('-').toStdString(); });

std::string Why(const TFiscalResult& Result)
{
    return Result.ErrorText.toStdString();
}

} // namespace

TEST_P(Devices, PrintOneScriptWithOneTotal)
{
    int Number = 0;
    TFiscalResult Result = Wire.PrintReceipt(Opening);
    ASSERT_TRUE(Result) << Why(Result);
    ASSERT_TRUE(Printer.GetLastDocumentNumber(Number));
    EXPECT_EQ(Number, 1);

    TFiscalDeviceStornoSettings Storno;
    Storno.StUNP = Opening.UNP;
    Storno.DocumentNo = "1";
    Storno.StFMin = "02000001";
    Storno.StDateTime = QDateTime(QDate(2024, 7, 31), QTime(10, 0));
    Result = Wire.PrintReceipt(Opening, &Storno);
    ASSERT_TRUE(Result) << Why(Result);

    ASSERT_EQ(Till.Receipts().size(), 2U);
    for (const TTill::TReceipt& Receipt : Till.Receipts()) {
        EXPECT_EQ(Receipt.Total, Currency(8.26));
        EXPECT_EQ(Receipt.Items, 2);
        EXPECT_EQ(Receipt.UNP, Opening.UNP);
    }
    EXPECT_EQ(Till.Receipts()[1].Mode, TTill::Storno);
    EXPECT_EQ(Till.Cash(), Currency(0));
}

TEST_P(Devices, TellTheStateOfTheReceipt)
{
    TReceiptNumbers Numbers;
    TTransactionStatus Transaction;
    int Number = 0;
    ASSERT_TRUE(Printer.OpenFiscalReceipt(Opening, Numbers));
    ASSERT_TRUE(Printer.RegisterSale({.Text1 = "Аспирин", .Price = Currency(2)}));
    ASSERT_TRUE(Printer.GetFiscalTransactionStatus(false, Transaction));
    EXPECT_TRUE(Transaction.IsOpen && Transaction.IsFiscal);
    EXPECT_FALSE(Printer.OpenFiscalReceipt(Opening, Numbers));
    EXPECT_FALSE(Printer.CloseFiscalReceipt(Numbers)) << "nothing is paid yet";
    EXPECT_TRUE(Printer.CancelFiscalReceipt());
    EXPECT_FALSE(Printer.CancelFiscalReceipt());
    EXPECT_FALSE(Printer.RegisterSale({.Text1 = "Аспирин", .Price = Currency(2)}));

    Till.Open(TTill::Service, {});
    ASSERT_TRUE(Printer.GetFiscalTransactionStatus(false, Transaction));
    EXPECT_TRUE(Transaction.IsOpen && !Transaction.IsFiscal);
    EXPECT_TRUE(Printer.CloseNonFiscalReceipt(Number));
    ASSERT_TRUE(Printer.GetFiscalTransactionStatus(true, Transaction));
    EXPECT_FALSE(Transaction.IsOpen || Transaction.IsFiscal);
}

TEST_P(Devices, DoTheDailyWork)
{
    ASSERT_TRUE(Wire.PrintReceipt(Opening));
    QString Text;
    TServiceSums Sums;
    TDiagnosticInfo Info;
    EXPECT_TRUE(Printer.ServiceCashInOut(Currency(20.5), Sums));
    EXPECT_EQ(Till.Cash(), Currency(28.76));
    EXPECT_TRUE(Printer.ServiceCashInOut(Currency(-20.5), Sums));
    EXPECT_FALSE(Printer.ServiceCashInOut(Currency(-20.5), Sums));
    EXPECT_EQ(Sums.Amount1, GetParam().Type == dtTremol ? Currency() : Currency(8.26));
    EXPECT_TRUE(Printer.ReadDiagnosticInfo(true, Info));
    EXPECT_EQ(Info.SerialNumber + Info.FiscalMemoryNumber, "DT00000102000001");
    EXPECT_TRUE(Printer.FeedPaper(2));
    EXPECT_TRUE(Printer.OpenDrawer());
    EXPECT_TRUE(Printer.PrintDuplicate());
    EXPECT_TRUE(Printer.PrintDailyReport(false, false, Text));
    EXPECT_EQ(Till.Cash(), Currency(8.26));
    EXPECT_TRUE(Printer.PrintDailyReport(true, false, Text));
    EXPECT_EQ(Till.Cash(), Currency(0));

    const QDateTime Time(QDate(2027, 7, 31), QTime(10, 0));
    TFiscalResult Result = Printer.SetDateTime(Time);
    EXPECT_TRUE(Result) << Why(Result);
    EXPECT_TRUE(Printer.ReadDateTime(Text));
    const QDateTime Read = Printer.ParseDateTime(Text);
    EXPECT_LE(qAbs(Time.secsTo(Read)), GetParam().Type == dtTremol ? 60 : 2) << Text.toStdString();

    Wire.Device->IsClockSet = false;
    Result = Printer.ReadDateTime(Text);
    EXPECT_TRUE(IsClockNotSet(GetParam().Type, Result.Status));
}

TEST_P(Devices, TakeTheBuyersDataInsideAReceipt)
{
    const TFiscalClientData Client{.IdFlag = true,
                                   .Identifier = "123456789",
                                   .BuyerText1 = "Аптека Здраве",
                                   .BuyerText2 = "София",
                                   .BuyerText3 = "Иван Иванов",
                                   .BuyerText4 = "BG123456789",
                                   .BuyerText5 = "бул. Витоша",
                                   .BuyerText6 = "ет. 2"};
    TReceiptNumbers Numbers;
    ASSERT_TRUE(Printer.OpenFiscalReceipt(Opening, Numbers));
    EXPECT_TRUE(Printer.PrintClientData(Client));
}

// The wire's clock counts all pauses of the driver, too.
TEST_P(Devices, NeedNoMoreTimeThanTheirFramesOnTheWire)
{
    TReceiptNumbers Numbers;
    TPaidTotal Paid;
    ASSERT_TRUE(Printer.OpenFiscalReceipt(Opening, Numbers));
    for (int Line = 0; Line < 20; ++Line)
        ASSERT_TRUE(
            Printer.RegisterSale({.Text1 = "Аспирин Протект 100 мг", .Price = Currency(2), .Quantity = 3}));
    ASSERT_TRUE(Printer.CalculateTotal({}, Paid));
    ASSERT_TRUE(Printer.CloseFiscalReceipt(Numbers));
    EXPECT_LE(Wire.Time, Wire.WireTime * 1.1);
}

TEST(DeviceCommands, AreWrittenAsEachFamilyReadsThem)
{
    const TReceiptOpening Bare{.OperatorNumber = 1, .WorkStationNumber = 1};
    const TFiscalSaleLine Half{.Text1 = "Лек", .VatGroup = "B", .Price = Currency(3.5), .Quantity = 0.5};
    const TFiscalSaleLine Whole{.Text1 = "Лек", .Text2 = "10\tбр.", .Price = Currency(-0.125)};
    TReceiptNumbers Numbers;
    TPaidTotal Paid;
    TServiceSums Sums;
    QString Text;
    const struct {
        TFamily Family;
        std::function<void(TFiscalPrinter&)> Operation;
        const char* Command;
    } Cases[] = {
        {{"datecs", dtDatecs}, [&](auto& To) { To.RegisterSale(Half); }, "1Лек\tB3.50*0.500;"},
        {{"datecs", dtDatecs}, [&](auto& To) { To.RegisterSale(Whole); }, "1Лек\n10бр.\tБ-0.13"},
        {{"datecs", dtDatecs}, [&](auto& To) { To.CalculateTotal({}, Paid); }, "5\t"},
        {{"datecs", dtDatecs}, [&](auto& To) { To.CalculateTotal({.PaymentIndex = 2}, Paid); }, "5\tC0.00"},
        {{"datecs-keypad", dtDatecs},
         [&](auto& To) { To.CalculateTotal({.PaymentIndex = 2}, Paid); },
         "5\tD0.00"},
        {{"datecs", dtDatecs}, [&](auto& To) { To.OpenFiscalReceipt(Bare, Numbers); }, "01,,1,"},
        {{"datecs", dtDatecs},
         [&](auto& To) {
             To.PrintFiscalText("Х", TFiscalTextStyle{2, true});
         },
         "6\t2B,Х"},
        {{"datecs", dtDatecs},
         [&](auto& To) { To.OpenStornoReceipt(Bare, 1, {.DocumentNo = "0", .StDateTime = {}}, Numbers); },
         ".1,,1,OO000000-0001-0000001,R1,OO000000-0001-0000001,,00000000"},
        {{"daisy", dtDaisy}, [&](auto& To) { To.PrintDailyReport(true, true, Text); }, "E0N"},
        {{"tremol", dtTremol}, [&](auto& To) { To.CalculateTotal({}, Paid); }, "50;0;\""},
        {{"tremol", dtTremol},
         [&](auto& To) { To.RegisterSale(Half); },
         "1Лек                                 ;B;3.50*0.500;"},
    };
    for (const auto& Case : Cases) {
        TWire Wire(Case.Family.Name, Case.Family.Type);
        Case.Operation(Wire.Printer);
        const QByteArray Frame = Wire.Sent.last();
        const int Tail = Case.Family.Type == dtTremol ? 3 : 6;
        EXPECT_EQ(FromWin1251(Frame.mid(3).chopped(Tail)), Case.Command) << Case.Family.Name;
    }
}

TEST(DeviceCommands, KeepTheirFrameWhateverTheTextHolds)
{
    TWire Wire("datecs", dtDatecs);
    Wire.Device->Till.Open(TTill::Sale, {});
    EXPECT_TRUE(Wire.Printer.PrintFiscalText("Чай\x03\x05 с мед"));
    EXPECT_REFUSAL(Wire.Printer.PrintFiscalText(QString(220, 'x')), "Текстът е твърде дълъг за фискалното");
    EXPECT_REFUSAL(Wire.Printer.RegisterSale({.Text1 = "Лек", .VatGroup = "9"}),
                   "Поправете стоката и опитайте отново");
    EXPECT_EQ(Wire.Sent.size(), 1);
}

TEST(DeviceCommands, OfTheXSeriesCarryTheirLengthInFourCharacters)
{
    TWire Wire("datecs-x", dtDatecsX);
    int Number = 0;
    Wire.Printer.CancelFiscalReceipt();
    EXPECT_EQ(Wire.Sent.last().mid(1, 4), "002:");
    EXPECT_EQ(Wire.Sent.last().mid(6, 4), "003<");

    // The number asked for is that of the open receipt, not of the last one.
    TReceiptNumbers Numbers;
    ASSERT_TRUE(Wire.PrintReceipt({}));
    EXPECT_TRUE(Wire.Printer.GetLastDocumentNumber(Number));
    Wire.Device->IsPaperOut = true;
    EXPECT_FALSE(Wire.Printer.OpenFiscalReceipt({}, Numbers));
    const TFiscalResult Result = Wire.Printer.GetLastDocumentNumber(Number);
    EXPECT_EQ(Result.ErrorText, "Грешка при получаване на данни за номер на текущ бон!");
}

TEST(DeviceCommands, TellSummerTime)
{
    EXPECT_EQ(DeviceDateTimeText(QDateTime(QDate(2024, 7, 31), QTime(10, 0))), "31-07-24 10:00:00 DST");
    EXPECT_EQ(FiscalPrinter(dtDatecsX).ParseDateTime("31-07-24 10:00:00 DST").time(), QTime(10, 0));
    EXPECT_EQ(DeviceDateTimeText(QDateTime(QDate(2024, 12, 31), QTime(10, 0))), "31-12-24 10:00:00");
}
