// What the editor offers beside the lines: its papers, its warnings and its questions to the fund.

#include "Platform/files/Files.h"
#include "Platform/reports/ReportPreview.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Tests/Folders.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Peers/gateway/ToolServer.h"
#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"
#include "Tests/Support/Keys.h"

#include <QPrinter>
#include <QProcess>

namespace {

class PrescriptionOffers : public TFundCounterTest {
protected:
    PrescriptionOffers()
    {
        InstallReports();
        RegisterReportCatalogue();
        Controller.emplace(nullptr);
    }

    // Enters a prescription for which the patient and the fund pay 5.80 each.
    void Fill(TForm& Editor)
    {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "E78.0", "CF141", "30");
    }
    static void Do(TForm& Editor, const char* Action)
    {
        Find<TAction>(Editor, Action)->Execute();
        Return(Editor);
    }
    void ExpectPreview(const QString& Title)
    {
        Answers.Do([Title](TForm& Preview) {
            EXPECT_THAT(Preview.windowTitle(), Says(Title));
            Preview.close();
        });
    }

    std::optional<TReportController> Controller;
};

} // namespace

TEST_F(PrescriptionOffers, F12BringsTheReceiptAndThenTheBlankForWhoeverReceives)
{
    QDir().mkpath(BuildPath("printed"));
    const QString Sheet = BuildPath("printed") + "/Бланка от F12.pdf";
    QFile::remove(Sheet);
    const QScopedValueRollback ToFile(AnswerPrintDialog, {[&](QPrinter& Printer) {
                                          EXPECT_EQ(Desk.Receipts().size(), 1u);
                                          Printer.setOutputFileName(Sheet);
                                          return true;
                                      }});
    EXPECT_TRUE(Serve([&](TForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "I10", "CF101", "30");
        FillLine(Editor, "", "CF115", "28");
        FillLine(Editor, "E78.0", "CF141", "30");
        Answers.Do([](TForm& Receiver) {
            EnterText(Find<QWidget>(Receiver, "Identifier"), ChronicPatient);
            Confirm();
        });
        Do(Editor, "acReceiver");
        for (int Window = 0; Window < 2; ++Window) // the receiver's EGN, then the template
            Answers.Do([](TForm&) { Press(Qt::Key_Return); });
        Press(Qt::Key_F12);
    }));

    QProcess Reader;
    Reader.start("pdftotext", {"-layout", Sheet, "-"});
    Reader.waitForFinished();
    const QString Text = QString::fromUtf8(Reader.readAll()).simplified();
    const auto Stored = LoadPrescription(LastSale());
    for (const QString& Expected : QStringList{"CF101", "CF115", "CF141", "ЕГН " + ChronicPatient,
                                               Format("НЗОК: %.2f", {Stored->ReimbursationTotal()})})
        EXPECT_THAT(Text, Says(Expected));
    EXPECT_EQ(Stored->Receiver.Identifier(), ChronicPatient);
}

TEST_F(PrescriptionOffers, AnInvoiceAsksForTheFirmGetsItsNumberAndLocksTheMoney)
{
    N18Mode = false;
    EXPECT_TRUE(Serve([&](TForm& Editor) {
        Fill(Editor);
        Answers.Do([](TForm& Firm) {
            EnterText(Find<QWidget>(Firm, "edBulstat"), "831641791");
            Confirm();
        });
        Find<QCheckBox>(Editor, "cbPrintInvoice")->click();
        Return(Editor);
        ExpectPreview("Рецепта - фактура 07");
        Confirm();
    }));
    EXPECT_EQ(LoadPrescription(LastSale())->InvoiceNo().toLongLong() / 1000, 1'000'000);
    EXPECT_FALSE(Serve(
        [](TForm& Editor) {
            EXPECT_FALSE(Find<QWidget>(Editor, "edQuantity")->isEnabled());
            Press(Qt::Key_Escape);
        },
        LastSale()));
}

TEST_F(PrescriptionOffers, OutsideN18ChosenLinesGetAReceiptLater)
{
    N18Mode = false;
    General.SetPRINT_TICKET_REQUIRED(false);
    AppOptions->SetIsCashRegisterConnected(true);
    AppOptions->SetUseN18FDCommForNonSupto(true);
    ASSERT_TRUE(Serve([&](TForm& Editor) {
        Fill(Editor);
        FillLine(Editor, "I10", "CF101", "30");
        Confirm();
    }));
    ASSERT_TRUE(Desk.Receipts().empty());
    Serve(
        [&](TForm& Editor) {
            Answers.Do([](TForm&) {
                Press(Qt::Key_End);
                Press(Qt::Key_Space);
                Confirm();
            });
            Do(Editor, "acPrintChosenLines");
            EXPECT_FALSE(Find<QWidget>(Editor, "edQuantity")->isEnabled());
            Press(Qt::Key_Escape);
        },
        LastSale());
    ASSERT_EQ(Desk.Receipts().size(), 1u);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(11.6));
}

TEST_F(PrescriptionOffers, WhatIsAmissWithTheHalfMonthIsToldAtOnce)
{
    QDate First, Last;
    GetHalfMonthPeriod(QDate::currentDate(), First, Last);
    Change("UPDATE NHIF_PERIOD SET START_DATE = START_DATE - 1 WHERE START_DATE = :DAY", {{"DAY", First}});
    const QString Announced = Folder.filePath("req_periods.ini");
    WriteFile(Announced, [&](QIODevice& File) { File.write(First.toString("dd.MM.yyyy\n-->").toLatin1()); });
    LoadRequestedPeriods(Announced);
    const auto Forget = qScopeGuard([] { LoadRequestedPeriods(); });
    Change(
        "INSERT INTO RZOK_REPORT_STAT (ID, GEN_DATE, PERIOD_START, PERIOD_END) VALUES (-1, :LAST, :FIRST, :LAST)",
        {{"FIRST", First}, {"LAST", Last}});
    General.SetNZOKBMFOneAndHalf(0);

    EXPECT_TRUE(Serve([&](TForm& Editor) {
        Fill(Editor);
        EXPECT_THAT(Told(Confirm, mrNo),
                    testing::AllOf(Says("не е приложена"), Says("вече е направен"), Says("е изчерпан")));
        EXPECT_EQ(NewSales(), 0);
        Told(Confirm, mrYes);
    }));
}

TEST_F(PrescriptionOffers, APatientWithoutABookletIsAskedForItAndKeepsTheNewOne)
{
    EXPECT_TRUE(Serve([&](TForm& Editor) {
        FillHead(Editor, "8306159464");
        FillLine(Editor, "E78.0", "CF141", "30");
        EXPECT_THAT(Told(Confirm, mrYes), Says("Номер на рецептурна книжка"));
        ASSERT_EQ(Focused(Editor), "edPatientBookletNo");
        EXPECT_THAT(Told([] { Scan("12А"); }), Says("до седем цифри"));
        Scan("777");
        Answers.Click("Yes");
        Do(Editor, "acChangeBooklet");
        EXPECT_EQ(There("SELECT BOOKLET_NO FROM PATIENT WHERE ID = 28"), "0000777");
        Confirm();
    }));
    EXPECT_EQ(LoadPrescription(LastSale())->PatientBookletNo(), "0000777");
}

TEST_F(PrescriptionOffers, AnUnknownDoctorIsAddedOnTheWay)
{
    EXPECT_TRUE(Serve([&](TForm& Editor) {
        Fill(Editor);
        Find<QLineEdit>(Editor, "edDoctorUIN")->setFocus();
        Press(Qt::Key_A, Qt::ControlModifier);
        Answers.Click("Yes");
        Answers.Do([](TForm& New) {
            EnterText(Find<QWidget>(New, "edName"), "Нов Лекар");
            EnterText(Find<QWidget>(New, "edPracticeNo"), "2201111001");
            Confirm();
        });
        Scan("0400009999");
        Return(Editor);
        EXPECT_THAT(Told(Confirm, mrNo), Says("Специалност на лекаря"));
    }));
    EXPECT_EQ(LoadPrescription(LastSale())->Doctor.Name(), "Нов Лекар");
}

TEST_F(PrescriptionOffers, TheAdditionalDiscountComesAndGoesAndBuyPricesFollow)
{
    General.SetAdditionalDiscountNZOK(10);
    Advanced().SetShowPrescriptionBuyPriceTotal(true);
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        auto& Additional = *Find<QCheckBox>(Editor, "cbAdditionalDiscount");
        const TPrescription& Rp = Editor.Prescription();
        Additional.click(); // also works before there is a line
        Fill(Editor);
        for (const double Due : {5.22, 5.8}) {
            EXPECT_EQ(Rp.PatientTotal(), Currency(Due));
            Additional.click();
        }
        EXPECT_GT(Rp.ReimbBuyPriceTotal(), 0);
        EXPECT_THAT(Find<TAction>(Editor, "acBuyPriceTotals")->text(),
                    Says(Format("%.2f", {Rp.ReimbBuyPriceTotal()})));
        Answers.Do([](TForm& Totals) { Totals.close(); });
        Do(Editor, "acBuyPriceTotals");
        Confirm();
    }));
    EXPECT_EQ(LoadPrescription(LastSale())->PatientTotal(), Currency(5.22));
}

TEST_F(PrescriptionOffers, ReportsAndTheFundAnswerAboutItsPeople)
{
    TTestGateway Gateway;
    const QScopedValueRollback<int> Patient(GatewayTimes.Second, 10);
    TSimulatedToolServer Server;
    const QScopedValueRollback<quint16> Port(LumethToolsPort, Server.Port());
    General.SetNhifServicesActive(true);
    EXPECT_TRUE(Serve([&](TForm& Editor) {
        Fill(Editor);
        for (const auto& [Key, Asked] : {std::pair(Qt::Key_F7, Doctor), {Qt::Key_F8, NewPatient}}) {
            const qsizetype Seen = Answers.Seen().size();
            Answers.CloseWith(mrOk);
            Press(Key, Qt::ControlModifier);
            EXPECT_TRUE(QTest::qWaitFor([&] { return Answers.Seen().size() > Seen; }));
            EXPECT_THAT(Server.LastCommand, Says(Asked));
            Return(Editor);
        }

        Answers.Click("acConfirm"); // the report's period
        ExpectPreview("на пациент");
        Press(Qt::Key_F2);
        Return(Editor);
        Answers.Click("acConfirm");
        ExpectPreview("лекар - НЗОК");
        Do(Editor, "acDoctorReport");

        Confirm();
        EXPECT_THAT(Server.LastCommand, Says("isDoctorValid"));
    }));
}
