#include "Tests/Src/sale/counter/Counter.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/values/CodePages.h"
#include "Src/core/SalesTotalInfo.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/closing/SaleTotalDialogForm.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/sale/list/SaleLaunchers.h"

#include <QScopedValueRollback>

namespace {

class SaleOutputs : public TCounterTest {
protected:
    void SellInTextMode(Qt::Key Output)
    {
        AppOptions->SetDirectSaleType(dstTextMode);
        Answers.Do([&](TForm&) {
            Scan(SyrupCode);
            Scan("2");
            Answers.Do([Output](TForm&) { Press(Output); });
            Press(Qt::Key_Escape);
        });
        EnterDirectSales();
    }
};

} // namespace

TEST_F(SaleOutputs, TheTextModeWritesASaleIntoAFileOrHandsItToThePrinter)
{
    InstallReports();
    RegisterReportCatalogue();
    TReportController Reports(nullptr);
    const QString File = Folder.filePath("sale.txt");
    const QScopedValueRollback Chosen(AnswerFileDialog,
                                      {[&](const QString&, const QString&) { return QStringList{File}; }});
    SellInTextMode(Qt::Key_3);
    const QString Text = FromWin1251(ReadFile(File));
    EXPECT_THAT(Text, Says("СИРОП ЗА ПРОБА"));
    EXPECT_TRUE(Text.contains(QRegularExpression("15[.,]00"))) << qPrintable(Text);

    // A simulated print spooler.
    const QString Spooler = Folder.filePath("lp");
    WriteFile(Spooler, [](QIODevice& Script) { WriteAll(Script, "#!/bin/sh\ncat >\"$0.out\"\n"); });
    QFile::setPermissions(Spooler, QFile::ReadOwner | QFile::ExeOwner);
    const QByteArray Path = qgetenv("PATH");
    const auto Restore = qScopeGuard([&] { qputenv("PATH", Path); });
    qputenv("PATH", Folder.path().toUtf8() + ':' + Path);
    AppOptions->SetPrintToMatrixPrinter(true);
    SellInTextMode(Qt::Key_2);
    EXPECT_THAT(FromWin1251(ReadFile(Spooler + ".out")), Says("СИРОП ЗА ПРОБА"));
    EXPECT_EQ(Desk.Receipts().size(), 2);
}

TEST_F(SaleOutputs, AnOlderRegisterPrintsTextsOnlyForTheSaleThatF5Closes)
{
    N18Mode = false;
    AppOptions->SetIsCashRegisterConnected(true);
    AppOptions->SetCashRegisterType(crEltradeFisk);
    AppOptions->SetTicketFilePath(Folder.path());
    AppOptions->SetPrintTexts(true);
    General.SetPRINT_TICKET_REQUIRED(false);
    const QString File = Folder.filePath("Caimp.bon");
    EXPECT_TRUE(Sell([](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Press(Qt::Key_Return, Qt::ControlModifier);
    }));
    const int WithoutReceipt = There("SELECT MAX(ID) FROM SALE").toInt();
    for (const Qt::Key Key : {Qt::Key_F3, Qt::Key_F5}) {
        EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
            Scan(SyrupCode);
            Press(Key);
        }));
        const QString Ticket = FromWin1251(ReadFile(File));
        QFile::remove(File);
        EXPECT_THAT(Ticket, Says("СИРОП ЗА ПРОБА"));
        EXPECT_EQ(Ticket.contains("^750^"), Key == Qt::Key_F3) << qPrintable(Ticket);
    }
    EXPECT_EQ(NewSales(), 3);
    EXPECT_TRUE(TSale::PrintTicket(WithoutReceipt)); // as the list does
    EXPECT_THAT(FromWin1251(ReadFile(File)), Says("^750^"));
}

TEST_F(SaleOutputs, ThePrescriptionsNumberGoesByAKeyOrByItself)
{
    Answers.Do([](TForm& Window) {
        EXPECT_EQ(Find<QLabel>(Window, "lblNumber")->text(), "417");
        Press(Qt::Key_Space);
        EXPECT_FALSE(Window.isVisible());
    });
    TSaleNZOKNoForm().ShowNumber(417);

    AppOptions->SetPrescriptionNoAutoCloseDelay(1);
    Answers.Do([](TForm& Window) { EXPECT_TRUE(QTest::qWaitFor([&] { return !Window.isVisible(); })); });
    TSaleNZOKNoForm().ShowNumber(418);
}

TEST_F(SaleOutputs, TheSumOfTheCustomerIsClearedByItsKeyOverAWindowThatHadTheFocus)
{
    QLineEdit Behind;
    Behind.show();
    Return(Behind);
    TSalesTotalInfo Totals;
    const QScopedValueRollback Current(SalesTotalInfo, &Totals);
    Totals.AddSaleAmount(-1, false, false, Currency(4.2));
    Answers.Do([](TForm& Sum) {
        const auto* Total = Find<QLabel>(Sum, "lblTotal");
        EXPECT_EQ(Total->text(), "4,20");
        Press(Qt::Key_F8);
        EXPECT_EQ(Total->text(), "0,00");
    });
    TSaleTotalDialogForm().ShowModal();
}

TEST_F(SaleOutputs, AScanInTheWindowOfPaymentBeginsTheNextSaleAlsoWhenItsListWasOpen)
{
    TKeysAhead Keys;
    Advanced().SetShowPaymentTypeDialogAtDirectSaleConfirm(true);
    ASSERT_TRUE(Sell([&](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Answers.Do([](TForm& Payment) {
            auto* Types = Find<QComboBox>(Payment, "cbxPaymentType");
            Types->showPopup();
            Types->hidePopup();
            Return(Payment);
            ScanAt(Payment, AspirinCode);
            Press(Qt::Key_Return, Qt::ControlModifier);
        });
        Press(Qt::Key_F3);
    }));
    EXPECT_TRUE(Keys.CallForNextSale());
}

TEST_F(SaleOutputs, AScanThatSendsTheNumberAwayBeginsTheNextSaleWhole)
{
    TKeysAhead Keys;
    ASSERT_TRUE(Sell([&](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Press(Qt::Key_F3);
    }));
    Answers.Do([](TForm& Number) { ScanAt(Number, AspirinCode); });
    TSaleNZOKNoForm().ShowNumber(417);
    ASSERT_TRUE(Keys.CallForNextSale());
    Sell([&](TSaleEditDlgForm&) {
        Rest();
        Press(Qt::Key_F3);
    });
    ASSERT_EQ(Desk.Receipts().size(), 2);
    EXPECT_EQ(Desk.Receipts()[1].Total, Currency(4));
}
