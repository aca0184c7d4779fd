#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/documents/CorrectionInvoice.h"
#include "Src/nzok-reporting/documents/CorrectionInvoiceForms.h"
#include "Src/nzok-reporting/documents/NZOKExportDlgForm.h"
#include "Src/nzok-reporting/documents/SentReports.h"
#include "Src/nzok-reporting/file/FundReport.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Tests/Peers/gateway/ToolServer.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QDir>
#include <QScopedValueRollback>
#include <QTemporaryDir>

#include <gmock/gmock-matchers.h>

using testing::HasSubstr;

namespace {

// The last half-month of the sample, of which nothing was reported yet.
class FundDocuments : public TOpenPharmacyTest {
protected:
    FundDocuments()
    {
        for (const char* Table : {"RZOK_SERVICES", "RZOK_COR_INVOICE", "RZOK_INVOICE", "NHIF_REPORT_MN_DATA"})
            Change(QString("DELETE FROM ") + Table);
        GetHalfMonthPeriod(N18Date(), First, Last);
        GetHalfMonthPeriod(First.addDays(-1), First, Last);
        GeneralOptions->SetNZOK_REPORT_TYPE(1);
        GeneralOptions->Save();
        InstallReports();
        RegisterReportCatalogue();
        Controller.emplace(nullptr);
    }

    TFundInvoice Report(qint64 No)
    {
        TFundInvoice Invoice = FindFundInvoice(First, Last);
        Invoice.No = No;
        IssueFundInvoice(Invoice, First, Last);
        return Invoice;
    }

    void ClosePreview()
    {
        Answers.Do([](TForm& Pages) { Pages.close(); });
    }

    static void ExpectRefused(const std::function<void()>& Work, const char* Words)
    {
        try {
            Work();
            ADD_FAILURE() << Words;
        } catch (const EError& Error) {
            EXPECT_THAT(Error.Message().toStdString(), HasSubstr(Words));
        }
    }

    QDate First, Last;
    std::optional<TReportController> Controller;
};

} // namespace

TEST_F(FundDocuments, APeriodHasOneReportWithANumberOfItsOwn)
{
    TFundInvoice Other = FindFundInvoice(First, Last); // opened at another workstation
    EXPECT_EQ(Other.No, 1);
    TFundInvoice Report = this->Report(41);
    ExpectRefused([&] { IssueFundInvoice(Other, First, Last); }, "друго работно място");
    Report.No = 42;
    IssueFundInvoice(Report, First, Last);
    EXPECT_EQ(FindFundInvoice(First, Last).No, 42);
    TFundInvoice Next = FindFundInvoice(Last.addDays(1), Last.addDays(9));
    EXPECT_EQ(Next.No, 43);
    Next.No = 42;
    ExpectRefused([&] { IssueFundInvoice(Next, Last.addDays(1), Last.addDays(9)); }, "Вече има документ");

    // The electronic invoice that answers the report counts as the report of its period.
    Change(
        R"(INSERT INTO NHIF_REPORT_MN_DATA (ID, DATE_FROM, DATE_TO, NOM_BUDGET_PAR_ROW_CODE, MONTHNOTIF_FILE_TYPE_ID, E_INV_NUMBER, E_INV_DATE)
           SELECT ID, '2024-03-01', '2024-03-15', IIF(ID = 3, 25, 24), IIF(ID = 2, 2, 5), 100 + ID, '2024-03-17' FROM ARTICLE WHERE ID <= 3)");
    TakeOverElectronicInvoices();
    for (const int No : {101, 103}) // for people insured here, and for foreigners
        EXPECT_EQ(FindCorrected("INVOICE_NO", No).First, QDate(2024, 3, 1)) << "a note may name it";
    TFundInvoice Electronic = FindFundInvoice({2024, 3, 1}, {2024, 3, 15});
    EXPECT_TRUE(Electronic.IsStored());
    EXPECT_EQ(Electronic.No, 101);
    Electronic.No = 200;
    ExpectRefused([&] { IssueFundInvoice(Electronic, {2024, 3, 1}, {2024, 3, 15}); }, "електронна фактура");
}

TEST_F(FundDocuments, ANoteTakesWhatTheFundRefused)
{
    const TFundInvoice Report = this->Report(7);
    Change(
        "UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID IN (SELECT ID FROM SALE WHERE SALE_DATE >= :DAY AND SALE_TYPE_ID = 2)",
        {{"DAY", First}});
    TNZOKCorrectionInvoice Note;
    Note.LoadByDocumentNo(1);
    EXPECT_EQ(Note.INVOICE_NO(), 8);
    Note.SetRZOK_INVOICE_ID(Report.ID);
    Answers.Do([](TForm& Editor) {
        Find<TAction>(Editor, "acCalculateData")->Execute();
        Find<TAction>(Editor, "acConfirm")->Execute();
    });
    ASSERT_TRUE(EditNoteAmounts(Note));
    const TClaimSums Refused = TFundClaim(DM->MainTransaction, First, Last, TFundClaim::OnlyStorned).Sums();
    EXPECT_GT(Refused.Fund, Currency());
    EXPECT_EQ(Note.TOTAL_PRICE(), -(Refused.Fund + Refused.Fees));
    EXPECT_EQ(Note.PART1_TYPE2_PRICE() + Note.PART2_TYPE2_PRICE(), Refused.Fund - Refused.Paid);

    Change(
        "INSERT INTO RZOK_COR_INVOICE (ID, RZOK_INVOICE_ID, TOTAL_PRICE, PART1_TYPE1_PRICE) VALUES (999, :ID, -1, -1)",
        {{"ID", Report.ID}});
    Answers.Do([](TForm& Editor) {
        Find<TAction>(Editor, "acCalculateData")->Execute();
        Find<TAction>(Editor, "acConfirm")->Execute();
    });
    ASSERT_TRUE(EditNoteAmounts(Note));
    EXPECT_EQ(Note.TOTAL_PRICE(), Currency(1) - (Refused.Fund + Refused.Fees))
        << "another note has taken its part";
    Change("DELETE FROM RZOK_COR_INVOICE");

    Note.SetINVOICE_NO(7);
    ExpectRefused([&] { Note.Save(); }, "Вече има документ");
    EXPECT_TRUE(Note.IsNew());
    Note.SetINVOICE_NO(8);
    Note.Save();
    ClosePreview();
    Note.Print();
    TNZOKCorrectionInvoice Stored;
    Stored.LoadByDocumentNo(1);
    EXPECT_EQ(Stored.TOTAL_PRICE(), Note.TOTAL_PRICE());
    Stored.SetTOTAL_PRICE({});
    Stored.Save();
    EXPECT_FALSE(QueryHasRows("SELECT 1 FROM RZOK_COR_INVOICE"));
}

TEST_F(FundDocuments, ACreditNoteToAnInvoiceReckonsItsVAT)
{
    GeneralOptions->SetNZOK_REPORT_TYPE(0);
    GeneralOptions->Save();
    TFundInvoice Invoice = FindFundInvoice(First, Last);
    IssueFundInvoice(Invoice, First, Last);
    Answers.Click("acConfirm"); // confirms the new number
    Answers.Do([&](TForm& Head) {
        Find<TLookupField>(Head, "edRzokInvoiceNo")->edCode->OnValueChanged({}, QString::number(Invoice.No));
        Find<TAction>(Head, "acOK")->Execute();
    });
    Answers.Do([](TForm& Editor) {
        auto* Price = Find<TDVObjectEdit>(Editor, "edType1Price");
        Price->setFocus();
        Price->SetValue(QVariant::fromValue(Currency(10.005)));
        Price->OnValueChanged({}, {});
        EXPECT_EQ(Find<QLabel>(Editor, "lblGrandTotal")->text().right(2), "01");
        Find<TAction>(Editor, "acConfirm")->Execute();
    });
    ClosePreview();
    EditFundNote();
    const QVariantList Stored =
        GetQueryValue("SELECT TOTAL_PRICE, TOTAL_PRICE_VAT, INVOICE_NO FROM RZOK_COR_INVOICE").toList();
    EXPECT_EQ(Stored.value(0).value<Currency>(), Currency(10.01));
    EXPECT_EQ(Stored.value(1).value<Currency>(), Currency(2));
    EXPECT_EQ(Stored.value(2).toLongLong(), Invoice.No + 1);
}

TEST_F(FundDocuments, TheReportGoesIntoAFolderAndToTheFund)
{
    TSimulatedToolServer Server;
    const QScopedValueRollback Port(LumethToolsPort, Server.Port());
    const QTemporaryDir Folder;
    QString File;
    {
        TNZOKExportDlgForm Window;
        Window.show();
        IsNZOKReportForPreviousPeriodAllowed.Write(false);
        for (int Back = 0; Back < 2; ++Back)
            Find<TAction>(Window, "acPreviousPeriod")->Execute();
        Answers.Click("OK");
        Find<TAction>(Window, "acOk")->Execute();
        EXPECT_THAT(Answers.Last(), HasSubstr("по-стар"));
        Find<TAction>(Window, "acNextPeriod")->Execute();
        EXPECT_EQ(Find<QDateTimeEdit>(Window, "dtpFromDate")->date(), First);
        Find<QLineEdit>(Window, "edExportPath")->setText(Folder.path());
        Answers.Click("OK"); // says that it has no number yet
        Find<TAction>(Window, "acOk")->Execute();
        ClosePreview();
        Find<TAction>(Window, "acInvoice")->Execute();
        auto* Number = Find<QLineEdit>(Window, "edInvoiceNo");
        const QString Issued = Number->text();
        Number->setText(Issued + "1");
        Answers.Click("OK"); // the paper has another number
        Find<TAction>(Window, "acOk")->Execute();
        Number->setText(Issued);
        for (int Told = 0; Told < 2; ++Told) // the log, then the sums
            Answers.Do([](TForm& Form) { Form.CloseWith(mrOk); });
        Find<TAction>(Window, "acOk")->Execute();
        const QStringList Files = QDir(Folder.path()).entryList({"411_*.xml"});
        ASSERT_EQ(Files.size(), 1);
        File = Folder.filePath(Files[0]);
    }
    EXPECT_EQ(PeriodOfReportFile(File), First);
    const int Document = FindFundInvoice(First, Last).ID;
    ExpectRefused([&] { ShowSentReport(Document); }, "Не сте изпратили");
    for (const QByteArray& Answer : {QByteArray("\0\0\0\x7<done/>", 11), QByteArray()}) {
        Change("DELETE FROM RZOK_SERVICES");
        Server.Raw = Answer; // the server has the file, but its answer is lost
        EXPECT_THROW(SendReportFile(Document, File), EError);
        ExpectRefused([&] { ShowSentReport(Document); }, "отговорът на НЗОК не е получен");
    }
    Server.Raw.reset();
    Answers.Click("Yes"); // sends it once more
    Answers.Click("OK");
    SendReportFile(Document, File);
    Answers.Click("No");
    SendReportFile(Document, File);
    EXPECT_THAT(Answers.Last(), HasSubstr("7001"));
    Answers.Do([](TForm& Question) {
        Change("UPDATE RZOK_SERVICES SET SENDING_SINCE = LOCALTIMESTAMP"); // another workstation sends it
        Question.CloseWith(mrYes);
    });
    ExpectRefused([&] { SendReportFile(Document, File); }, "от друго работно място");
    Change("UPDATE RZOK_SERVICES SET SENDING_SINCE = NULL");
    Answers.Do([](TForm& Status) { Status.close(); });
    ShowSentReport(Document);
    EXPECT_THAT(Server.LastCommand.toStdString(), HasSubstr("7001"));
}

TEST_F(FundDocuments, AReportWithoutTheListThatTheFundDemandsIsRefused)
{
    const auto Forget = qScopeGuard([] {
        QFile::remove(TAppOptions::ProgramFolder() + "/req_periods.ini");
        LoadRequestedPeriods();
    });
    Change("DELETE FROM NHIF_PERIOD WHERE START_DATE = :DAY", {{"DAY", First}});
    TUpdateServer Maker;
    GetChainHttpFolderURL.Write(Maker.Address());
    Maker.Put("/nzok_updates/req_periods.ini", "01."); // half a list is none
    TNZOKExportDlgForm Window;
    Find<TAction>(Window, "acPreviousPeriod")->Execute();
    EXPECT_TRUE(
        QTest::qWaitFor([] { return QFile::exists(TAppOptions::ProgramFolder() + "/req_periods.ini"); }));
    QTest::qWait(100);
    Answers.Click("OK", "без да бъде направена проверка");
    Answers.Click("OK"); // says that it has no number yet
    Find<TAction>(Window, "acOk")->Execute();

    Maker.Put("/nzok_updates/req_periods.ini", First.toString("dd.MM.yyyy").toLatin1() + "\r\n-->");
    Find<TAction>(Window, "acNextPeriod")->Execute();
    Find<TAction>(Window, "acPreviousPeriod")->Execute();
    EXPECT_TRUE(QTest::qWaitFor([this] { return !HalfMonthHasNoPendingUpdate(First); }));
    Answers.Click("OK", "Не можете да генерирате файл");
    Find<TAction>(Window, "acOk")->Execute();
}

TEST_F(FundDocuments, WhatTheFundRefusedIsGivenBackAlsoAfterTheFileWasWrittenAgain)
{
    const QTemporaryDir Folder;
    const auto Write = [&] {
        TNZOKUpdateProcessForm Log("");
        MakeFundReport({.InvoiceNo = "7", .InvoiceDate = N18Date(), .First = First, .Last = Last},
                       Folder.path(), Log);
    };
    const auto GivenBack = [&] {
        return TFundClaim(DM->MainTransaction, First, Last, TFundClaim::OnlyStorned, TFundClaim::AsReported)
            .Sums()
            .Fund;
    };
    Change("UPDATE SALE_ITEM SET IS_STORNED = 'F'");
    Write();
    AskWhetherReportIsHandedIn(First);
    Change("UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID = :ID",
           {{"ID", There("SELECT MIN(SALE_ID) FROM FUND_REPORT_LINE")}});
    const Currency Refused = GivenBack();
    EXPECT_GT(Refused, Currency());
    Write();
    Answers.Click("No", "новия вместо предишния?");
    AskWhetherReportIsHandedIn(First);
    EXPECT_EQ(GivenBack(), Refused);
}

TEST_F(FundDocuments, WhatCameBackIsGivenBackOnlyWhereTheFundsReportHasIt)
{
    TSimulatedToolServer Server;
    const QScopedValueRollback Port(LumethToolsPort, Server.Port());
    const QTemporaryDir Folder;
    const int Document = Report(7).ID;
    const auto GivenBack = [&] {
        return TFundClaim(DM->MainTransaction, First, Last, TFundClaim::OnlyStorned).Sums().Fund;
    };
    const auto BringOneBack = [&] {
        const int SaleID = GetQueryValue(R"(SELECT MIN(S.ID)
                                            FROM SALE S
                                            JOIN PRESCRIPTION P ON P.ID = S.ID
                                            JOIN N18_SALE N ON N.ID = S.ID
                                            WHERE S.SALE_DATE >= :FIRST AND S.CUSTOMER_ID > 0
                                              AND N.IS_STORNED IS DISTINCT FROM 'T')",
                                         {{"FIRST", First}})
                               .toInt();
        ChangeDatabase({lkSales}, [&] { MarkN18SaleStorned(SaleID, true); });
    };
    const auto Write = [&](const char* Name) {
        TNZOKUpdateProcessForm Log("");
        const QString File = Folder.filePath(Name);
        QDir().mkpath(File);
        return MakeFundReport({.InvoiceNo = "7", .InvoiceDate = N18Date(), .First = First, .Last = Last},
                              File, Log)
            .FileName;
    };
    const auto Send = [&](const QString& File) {
        Answers.Click("OK");
        SendReportFile(Document, File);
    };
    Change("UPDATE SALE_ITEM SET IS_STORNED = 'F'");
    const QString Whole = Write("first");
    AskWhetherReportIsHandedIn(First);
    BringOneBack();
    const Currency Once = GivenBack();
    EXPECT_GT(Once, Currency());
    Answers.Click("No", "новия вместо предишния?"); // only looks at the second one
    AskWhetherReportIsHandedIn(First);
    EXPECT_EQ(GivenBack(), Once);
    const QString Without = Write("second");
    Answers.Click("Yes");
    AskWhetherReportIsHandedIn(First);
    EXPECT_EQ(GivenBack(), Currency());

    Send(Whole);
    EXPECT_EQ(GivenBack(), Once);
    AskWhetherReportIsHandedIn(First); // asks nothing, since the answer is stored
    Answers.Click("Yes");
    Send(Without);
    EXPECT_EQ(GivenBack(), Currency());
}
