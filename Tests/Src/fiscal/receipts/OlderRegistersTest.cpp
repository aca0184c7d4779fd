#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/fiscal/older-registers/DatecsFP3530.h"
#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Tests/Src/fiscal/receipts/Counter.h"
#include "Tests/Support/ImpatientUser.h"
#include "Tests/Support/SmallDisk.h"

#include <QDir>
#include <QScopedValueRollback>

using testing::HasSubstr;

namespace {

class OlderRegisters : public TCounterTest {
protected:
    OlderRegisters()
    {
        N18Mode = false;
        QLocale::setDefault(QLocale(QLocale::Bulgarian));
        QDir().mkpath(Tickets);
        AppOptions->SetIsCashRegisterConnected(true);
        AppOptions->SetTicketFilePath(Tickets);
        AppOptions->SetShowDocNoInTickets(true);
        AppOptions->SetLastLoginName("Мария П/1");
        AppOptions->SetCOMPort(3);
        // One article costs 10.00 at 20 % VAT, less a tenth. The other costs 5.00 without VAT.
        Sale.Lines = {SoldLine("Аспирин №5", 2, 10), SoldLine("Бинт", 1, 5, 0)};
        Sale.Lines[0].Discount = 10;
        Sale.Lines[0].Total = 9;
        Sale.Discount = 0;
        Sale.Total = 14;
        Sale.PaymentTypeID = ptCard;
    }

    ~OlderRegisters() override
    {
        QLocale::setDefault(FLocale);
        ConnectFP3530Server = {};
    }

    QStringList Files() const { return QDir(Tickets).entryList(QDir::Files); }

    // Prints a receipt and answers the text of the only file that this leaves. The file must have this name.
    QString Written(TCashRegisterType Register, const QString& Name,
                    QString (*Alphabet)(QByteArrayView) = FromWin1251)
    {
        Unprint();
        AppOptions->SetCashRegisterType(Register);
        EXPECT_EQ(Print(), EReceipt::Printed);
        EXPECT_TRUE(QRegularExpression("^" + Name + "$").match(Files().join('|')).hasMatch())
            << qPrintable(Files().join('|'));
        const QString File = Tickets + "/" + Files().value(0);
        const QString Text = Alphabet(ReadFile(File));
        QFile::remove(File);
        return Text;
    }

    static QString Lines(const char* Text) { return QString(Text).mid(1).replace("\n", "\r\n"); }

    // Puts a script in place of the maker's program. It writes down its arguments and the receipt, and ends
    // with this code.
    void UseDriver(const QString& Name, int ExitCode = 0, const QString& Last = "exit")
    {
        const QString Program = Folder.filePath(Name);
        WriteFile(Program, [&](QIODevice& File) {
            File.write(
                QString("#!/bin/sh\ncd '%1'\necho \"$@\" >> runs\ncat 'my tickets'/* >> printed\n%2 %3\n")
                    .arg(Folder.path(), Last)
                    .arg(ExitCode)
                    .toUtf8());
        });
        QFile::setPermissions(Program, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        AppOptions->SetUseExternalDriver(true);
        AppOptions->SetExternalDriver(Program);
    }

    QString Runs() const
    {
        return QString::fromUtf8(ReadFile(Folder.filePath("runs"))).replace(Tickets, "~");
    }

    const QString Tickets = Folder.filePath("my tickets");

private:
    const QLocale FLocale;
};

class TRecordingFP3530 : public IFP3530Server {
public:
    TRecordingFP3530(QStringList& Calls, const QString& Refused) : FCalls(Calls), FRefused(Refused) {}

    void OpenPort(int Port, int Speed) override { Note(QString("port %1 %2").arg(Port).arg(Speed)); }
    QString LastError() override { return "Няма хартия"; }
    bool PrepareReceipt() override { return Note("prepare"); }
    bool OpenReceipt(int, const QString& Password, int, bool) override { return Note("open " + Password); }
    bool PrintText(const QString& Text) override { return Note(Text.simplified()); }
    bool Sale(QChar TaxGroup, Currency Price) override { return Note(TaxGroup + Price.ToString()); }
    void AfterSale(const QString& Price) override { Note(Price); }
    bool Total(QChar Mode, Currency Amount) override { return Note(Mode + Amount.ToString()); }
    bool CloseReceipt() override { return Note("close"); }

private:
    bool Note(const QString& Call) { return (FCalls += Call).last() != FRefused; }

    QStringList& FCalls;
    const QString FRefused;
};

} // namespace

TEST_F(OlderRegisters, Datecs)
{
    AppOptions->SetNumberOfPrefixRowsForDatecsCaimp(1);
    PayPartly(Sale, ptCard, 10);
    EXPECT_EQ(Written(crDatecs, "Caimp.inp"), Lines(R"(

P,1,______,_,__;АСПИРИН №5       ;;;;;
P,1,______,_,__;2 ОП.       10.00;;;;;
P,1,______,_,__;ТО 10.00 %  -1.00;;;;;
P,1,______,_,__;СТ-СТ        9.00;;;;;
P,1,______,_,__;БИНТ             ;;;;;
P,1,______,_,__;1 ОП.        5.00;;;;;
P,1,______,_,__;-----------------;;;;;
S,1,______,_,__; ;5.00;1.000;1;1;1;0;0;
S,1,______,_,__; ;9.00;1.000;1;1;2;0;0;
P,1,______,_,__;ПРОДАЖБА N 1234  ;;;;;
T,1,______,_,__;3;     10.00;;;;
T,1,______,_,__;)"));
    EXPECT_EQ(Stored().left(1), "T");

    Advanced.SetShowAritclesByGroupsInTicket(true);
    Advanced.SetGroupArticlesByTicketGroup(true);
    Advanced.SetUseDatecs2016Protocol(true);
    Change("UPDATE ARTICLE_GROUP SET NAME = 'Лекарства', TICKET_GROUP = 3 WHERE ID = 1");
    Sale.Lines[1].VAT = 20;
    Sale.PaymentTypeID = ptBank;
    EXPECT_EQ(Written(crDatecs, "Caimp.inp"), Lines(R"(

P,1,______,_,__;ЛЕКАРСТВА        ;;;;;
P,1,______,_,__;            15.00;;;;;
P,1,______,_,__;ТО          -1.00;;;;;
P,1,______,_,__;-----------------;;;;;
S,1,______,_,__;Сума;14.00;1.000;1;3;2;0;0;
P,1,______,_,__;ПРОДАЖБА N 1234  ;;;;;
T,1,______,_,__;2;     14.00;;;;)"));
}

TEST_F(OlderRegisters, DatecsPrintsAPrescriptionAndThenTheFundsShareThroughItsDriver)
{
    UseDriver("CashFile.exe");
    AppOptions->SetCashRegisterType(crDatecs);
    AppOptions->SetUseCashRegNZOKPaymentTicket(true);
    AppOptions->SetPrintNZOKTicket(true);
    AppOptions->SetShowDocNoInTickets(false);
    ASSERT_EQ(PrintReceipt(Prescription(), Document), EReceipt::Printed);
    EXPECT_EQ(Runs(), "9600 COM3 ~/Caimp.inp\n9600 COM3 ~/Caimp.inp\n");
    EXPECT_EQ(ReadFile(Folder.filePath("printed")), ToMik(Lines(R"(
P,1,______,_,__;ПРЕСТАРИУМ       ;;;;;
P,1,______,_,__;1 ОП.       10.00;;;;;
P,1,______,_,__;в брой       4.00;;;;;
P,1,______,_,__;плщ.НЗОК     6.00;;;;;
P,1,______,_,__;-----------------;;;;;
)")) + ToWin1251(Lines(R"(
S,1,______,_,__;Общо в брой;4.00;1.000;1;1;2;0;0;
S,1,______,_,__;Общо плщ.НЗОК;6.00;1.000;1;1;2;0;0;
T,1,______,_,__;3;      6.00;;;;
T,1,______,_,__;)")) + ToMik(Lines(R"(
P,1,______,_,__;ПРЕСТАРИУМ       ;;;;;
P,1,______,_,__;1 ОП.       10.00;;;;;
P,1,______,_,__;СТ-СТ        6.00;;;;;
P,1,______,_,__;-----------------;;;;;
S,1,______,_,__; ;6.00;1.000;1;1;2;0;0;
P,1,______,_,__;плщ.НЗОК         ;;;;;
T,1,______,_,__;2;      6.00;;;;)")));
}

TEST_F(OlderRegisters, DatecsFiscalPrinterPrintsAnInvoiceAndItsCopy)
{
    UseDriver("fp.exe");
    Sale.Lines.removeLast();
    Sale.Total = 9;
    Sale.Invoice = {42, "Здраве ООД", "София", "123456789", "BG123456789", "Иванов"};
    const QString Copy = Lines(R"(
Y,1,______,_,__;
P,1,______,_,__;ФАКТУРА N 0000000042    ;
P,1,______,_,__;АСПИРИН №5              ;
P,1,______,_,__;2 ОП.              10.00;
P,1,______,_,__;ОТСТ. 10.00 %      -1.00;
P,1,______,_,__;СТ-СТ               9.00;
P,1,______,_,__;----------------------  ;
P,1,______,_,__;                  9.00 Б;
P,1,______,_,__;************************;
P,1,______,_,__;КЛИЕНТ:Здраве ООД       ;
P,1,______,_,__;ЕИК:123456789           ;
P,1,______,_,__;ИН ДДС:BG123456789      ;
P,1,______,_,__;МОЛ:Иванов              ;
P,1,______,_,__;Адрес:София             ;
P,1,______,_,__;************************;
P,1,______,_,__;       *   *   *        ;
P,1,______,_,__;ОБЩА СУМА...........9.00;
P,1,______,_,__;                        ;
P,1,______,_,__;ВСИЧКО*Б............9.00;
P,1,______,_,__;ДДС*Б...............1.50;
P,1,______,_,__;Б=20.00%                ;
P,1,______,_,__;НЕТО СТ-СТ*Б........7.50;
P,1,______,_,__;                        ;
P,1,______,_,__;с карта.............9.00;
T,1,______,_,__;3;      9.00;;;;)");
    EXPECT_EQ(Written(crDatecsFisk, "Caimp.inp"), Copy);
    EXPECT_EQ(
        FromWin1251(ReadFile(Folder.filePath("printed"))).count("P,1,______,_,__;       *ОРИГИНАЛ*       ;"),
        1);
    EXPECT_EQ(Runs(), "COM3 9600 ~/Caimp.inp\nCOM3 9600 ~/Caimp.inp\n");
    EXPECT_EQ(Stored(), "F 0") << "an invoice is no receipt";
}

TEST_F(OlderRegisters, DaisyAndElka2000WriteTheWorkstationsDecimalSign)
{
    Sale.Lines.removeLast();
    Sale.Total = 9;
    Sale.PaymentTypeID = ptCash;
    EXPECT_EQ(Written(crDaisy, "DaisyCaimp.txt"), Lines(R"(
P,1,______,_,__;АСПИРИН №5              ;;;;;
P,1,______,_,__;2 ОП.              10,00;;;;;
P,1,______,_,__;ТО 10,00 %         -1,00;;;;;
P,1,______,_,__;СТ-СТ               9,00;;;;;
P,1,______,_,__;----------------------  ;;;;;
S,1,______,_,__; ;9,00;1,000;1;1;2;0;0;
P,1,______,_,__;ПРОДАЖБА N 1234         ;;;;;
T,1,______,_,__;0;9,00;;;;)"));

    AppOptions->SetVaucherTickerPaymentType(6);
    PayPartly(Sale, ptVoucher, 4);
    EXPECT_EQ(Written(crElka2000, R"(20\d{12}\.txt)").replace(QRegularExpression(R"(S;\d{13};)"), "S;#;"),
              Lines(R"(
P;АСПИРИН №5              ;
P;2 ОП.              10,00;
P;ТО 10,00 %         -1,00;
P;СТ-СТ               9,00;
P;----------------------  ;
S;#;СУМА:;9,00;1,000;1;1;2;;
P;ПРОДАЖБА N 1234         ;
T;6;4,00;;
T;1;5,00;;)"));
}

TEST_F(OlderRegisters, Carat)
{
    UseDriver("karat.exe");
    AppOptions->SetCashRegisterSN("ZK123");
    PayPartly(Sale, ptCard, 10);
    EXPECT_EQ(Written(crCarat, "Мария_П_1_Caimp.txt", FromMik), Lines("\nKARAT\nRd5\n"
                                                                      "PАСПИРИН №5      \n"
                                                                      "P2 ОП.      10.00\n"
                                                                      "PТО 10.00 % -1.00\n"
                                                                      "PЦ           9.00\n"
                                                                      "PБИНТ            \n"
                                                                      "P1 ОП.       5.00\n"
                                                                      "PЦ           5.00\n"
                                                                      "P----------------\n"
                                                                      "S000005002000\n"
                                                                      "S000009002100\n"
                                                                      "PПРОДАЖБА N 1234 \n"
                                                                      "rQ3КАРТА     000010002\n"
                                                                      "T0000010000В БРОЙ\n"
                                                                      "END KARAT"));
    EXPECT_EQ(Runs(), "~/Мария_П_1_Caimp.txt ZK123 3\n");

    AppOptions->SetUseCashRegNZOKPaymentTicket(true);
    Sale = Prescription(ptCard);
    EXPECT_TRUE(Written(crCarat, ".*", FromMik)
                    .endsWith(Lines("\nS000004002100\nS000006002100\nPПРОДАЖБА N 77   \n"
                                    "rQ3НЗОК      000006002\nT0000010003КАРТА \nEND KARAT")));
}

TEST_F(OlderRegisters, Eltrade)
{
    AppOptions->SetChangeSystemDecSepForEltrade(true);
    EXPECT_EQ(Written(crEltrade, "Caimp.bon", FromMik), Lines("\n:АСПИРИН №5        \n"
                                                              ":2 ОП.             \n"
                                                              ":ОТСТ. 10.00%      \n"
                                                              ":Ц 9.00            \n"
                                                              ":БИНТ              \n"
                                                              ":1 ОП.             \n"
                                                              ":Ц 5.00            \n"
                                                              ":------------------\n"
                                                              "0001            0000050000001000000003\n"
                                                              "0002            0000090000001000100003\n"
                                                              ":ПРОД. N 1234  С КА\n"));

    Unprint();
    PayPartly(Sale, ptCard, 10);
    Answers.Click("OK");
    EXPECT_EQ(Print(), EReceipt::NotPrinted);
    EXPECT_THAT(Answers.Last(), HasSubstr("с различна ДДС ставка"));
    Sale.Lines[1].VAT = 20;
    EXPECT_TRUE(Written(crEltrade, "Caimp.bon", FromMik)
                    .contains(Lines("\n0001            0000040000001000100000\n"
                                    "0002            0000100000001000100003\n#E310.00\n#E1\n")));

    UseDriver("fdrv.exe");
    AppOptions->SetUseCashRegNZOKPaymentTicket(true);
    Sale = Prescription();
    EXPECT_TRUE(Written(crEltrade, "Caimp.bon", FromMik)
                    .endsWith(Lines("\n0003            0000060000001000100000\n"
                                    "0001            0000040000001000100000\n#E46.00\n#E1\n")));
    EXPECT_TRUE(
        ReadFile(Folder.filePath("Fdrv.cgf")).contains(("Com   =3\r\nPath  =" + Tickets + "/\r\n").toUtf8()));
}

TEST_F(OlderRegisters, EltradeFiscalPrinterSellsEachLineOrPrintsOnlyTexts)
{
    Sale.Lines.removeLast();
    Sale.Total = 9;
    const QString Item = Lines("\n:АСПИРИН №5                    \n"
                               ":2 ОП.                    10.00\n"
                               ":ТО 10.00 %               -1.00\n");
    const QString Rule = Lines("\n:------------------------------\n");
    const QString Number = Lines("\n:ПРОД. N 1234  С КАРТА         \n");
    EXPECT_EQ(Written(crEltradeFisk, "Caimp.bon"),
              Item + "%^Цена:^900^1000^1^\r\n" + Rule + "#E3\r\n" + Number);
    Sale.AsTexts = true;
    EXPECT_EQ(Written(crEltradeFisk, "Caimp.bon"), "*\r\n" + Item + ":Цена:                   9.00 Б\r\n" +
                                                       Rule + Number +
                                                       ":ОБЩА СУМА                 9.00\r\n"
                                                       ":ПЛАТЕНИ С КАРТА           9.00\r\n");
}

TEST_F(OlderRegisters, Elektron)
{
    UseDriver("elka.exe");
    AppOptions->SetCashRegisterType(crElektron);
    Sale.Lines.removeLast();
    Sale.Total = 9;
    ASSERT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Runs(), "3\n");
    EXPECT_EQ(FromMik(ReadFile(Folder.filePath("STOKI.DAT"))),
              Lines("\n:АСПИРИН №5              \n"
                    ":2 ОП.              10.00\n"
                    ":ТО 10.00 %         -1.00\n"
                    ":Ц                   9.00\n"
                    ":----------------------  \n"
                    "000000000001                  0001000000009002000\n"
                    ":ПРОД. N 1234  С КАРТА   \n"));
}

TEST_F(OlderRegisters, AFailureIsToldAndLeavesNoFile)
{
    AppOptions->SetCashRegisterType(crDatecs);
    const auto Fails = [&](const char* Why) {
        Answers.Click("OK");
        EXPECT_EQ(Print(), EReceipt::NotPrinted);
        EXPECT_THAT(Answers.Last(), HasSubstr(Why));
        EXPECT_EQ(Files(), QStringList());
        EXPECT_EQ(Stored(), "F 0");
        EXPECT_EQ(Notes(), 0);
    };
    UseDriver("fprint.exe", 2);
    Fails("не може да бъде стартиран");
    EXPECT_EQ(Runs(), "3 9600 ~/Caimp.inp\n");

    Advanced.SetGroupArticlesByTicketGroup(true);
    Change("UPDATE ARTICLE_GROUP SET TICKET_GROUP = 5 WHERE ID = 1");
    Fails("Стоковата група е невалидна");

    AppOptions->SetTicketFilePath(Tickets + "/none");
    Fails("път за запис на фискалните бонове е невалиден");
}

TEST_F(OlderRegisters, ADriverThatWaitsInVainCanBeStoppedAndThePaperTellsWhatItHasDone)
{
    const TImpatientUser User;
    const QScopedValueRollback Patience(DriverPatience, 300);
    AppOptions->SetCashRegisterType(crDatecs);
    UseDriver("fprint.exe", 600, "exec sleep");
    Answers.Click("OK");
    EXPECT_EQ(Print(), EReceipt::Unknown);
    EXPECT_THAT(Answers.Last(), HasSubstr("Не е известно дали бонът е отпечатан"));
    EXPECT_EQ(Files(), QStringList());

    Answers.Click("Yes");
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Runs(), "3 9600 ~/Caimp.inp\n");
}

TEST_F(OlderRegisters, ElektronsDriverCanBeStoppedLikeTheOthers)
{
    const TImpatientUser User;
    const QScopedValueRollback Patience(DriverPatience, 300);
    AppOptions->SetCashRegisterType(crElektron);
    UseDriver("elka.exe", 5, "exec sleep");
    Answers.Click("OK");
    EXPECT_EQ(Print(), EReceipt::Unknown);
}

TEST_F(OlderRegisters, AFailedReceiptOfTheFundsShareNeverRepeatsThePatients)
{
    AppOptions->SetCashRegisterType(crDatecsFisk);
    AppOptions->SetPrintNZOKTicket(true);
    QStringList Calls;
    const QString Refused = "nothing";
    int Receipts = 0;
    ConnectFP3530Server = [&] {
        return ++Receipts == 1 ? std::make_unique<TRecordingFP3530>(Calls, Refused) : nullptr;
    };
    Answers.Click("OK");
    Answers.Click("Cancel");
    EXPECT_EQ(PrintReceipt(Prescription(), Document), EReceipt::Printed);
    EXPECT_THAT(Answers.Last(), HasSubstr("ръчно"));
    EXPECT_EQ(PrintReceipt(Prescription(), Document), EReceipt::Printed);
    EXPECT_EQ(Receipts, 3);
}

TEST_F(OlderRegisters, AFullDiskLeavesNoHalfOfAFile)
{
    AppOptions->SetCashRegisterType(crDatecs);
    const TReceipt Receipt(Sale, EReceiptDevice::OlderRegister);
    {
        const TSmallDisk Disk(100);
        EXPECT_THROW(PrintOnOlderRegister(Receipt), EError);
    }
    EXPECT_EQ(Files(), QStringList());
}

TEST_F(OlderRegisters, TheFP3530StopsAtTheFirstRefusal)
{
    AppOptions->SetCashRegisterType(crDatecsFisk);
    Answers.Click("OK");
    EXPECT_EQ(Print(), EReceipt::NotPrinted);
    EXPECT_THAT(Answers.Last(), HasSubstr("не може да се инициализира"));

    QStringList Calls;
    for (const QString Refused : {"A5", "close", "nothing"}) {
        Calls.clear();
        ConnectFP3530Server = [&] { return std::make_unique<TRecordingFP3530>(Calls, Refused); };
        if (Refused != "nothing")
            Answers.Click("OK");
        EXPECT_EQ(Print(), Refused == "nothing" ? EReceipt::Printed : EReceipt::NotPrinted);
        EXPECT_EQ(Calls.last(), Refused == "A5" ? "A5" : "close");
    }
    EXPECT_EQ(Calls.join('|'),
              "port 3 9600|prepare|open 7316|АСПИРИН №5|2 ОП. 10.00|ОТСТ. 10.00 % -1.00|СТ-СТ 9.00|БИНТ|"
              "1 ОП. 5.00|" +
                  QString(39, '-') + "|A5|5.00|B9|9.00|ПРОД. N 1234 С КАРТА|P14|close");
}
