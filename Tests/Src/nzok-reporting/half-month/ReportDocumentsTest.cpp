#include "Tests/Src/nzok-reporting/half-month/MonthsEnd.h"

#include "Library/exchange/XMLNodes.h"
#include "Platform/files/Files.h"
#include "Src/core/database/FileStore.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/documents/FundReports.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/documents/FundInvoice.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/nzok-reporting/half-month/ReportDocumentsForm.h"
#include "Src/nzok-reporting/notices/EDocumentSettings.h"
#include "Src/nzok-reporting/notices/FundViews.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/nzok-reporting/notices/SettingsForms.h"
#include "Src/settings/SettingsPages.h"
#include "Tests/Folders.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <QPlainTextEdit>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTextEdit>

TEST_F(MonthsEnd, TheEnterThatClosesTheRemarksSendsNothing)
{
    const auto LogHasKeys = [&] { return QApplication::focusWidget() && !Window->isActiveWindow(); };
    Answers.Click("OK");
    PressDue("acLocalXMLGenerationLog");
    Answers.Click("OK");
    PressDue("acGenerateXML");
    ASSERT_TRUE(QTest::qWaitFor(LogHasKeys));
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    EXPECT_EQ(RowsOf("NHIF_REPORT_XML_DATA WHERE PIS_FILE_ID IS NOT NULL"), 0);
    PressDue("acSendXML");
    EXPECT_EQ(RowsOf("NHIF_REPORT_XML_DATA WHERE PIS_FILE_ID IS NOT NULL"), 1);
}

TEST_F(MonthsEnd, EscClosesTheRemarksBeforeTheWindow)
{
    const QTextEdit* Remarks = Find<QTextEdit>(*Window, "reLog");
    Answers.Click("OK");
    PressDue("acLocalXMLGenerationLog");
    ASSERT_TRUE(Remarks->isVisible());
    for (const bool IsOpen : {true, false}) {
        Return(*Window);
        QTest::keyClick(Window->focusWidget(), Qt::Key_Escape);
        EXPECT_FALSE(Remarks->isVisible());
        EXPECT_EQ(Window->isVisible(), IsOpen);
    }
}

TEST_F(MonthsEnd, EnterLeadsFromTheCheckToThePapers)
{
    ReportAndRefresh();
    EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA"), 2) << "for the insured here and for a foreigner";
    EXPECT_EQ(GridRows(*Window, "MNGrid").Value(0, "COUNTRY_TYPE"), "BG");
    EXPECT_EQ(GridRows(*Window, "MNGrid").Value(1, "COUNTRY_TYPE"), "EU");
    EXPECT_EQ(There("SELECT SUM(MN_TOTAL) FROM NHIF_REPORT_MN_DATA"),
              There("SELECT SUM(XML_TOTAL_REIMB) FROM NHIF_REPORT_XML_DATA"));

    const qint64 FirstNo = There("SELECT MAX(INVOICE_NO) FROM RZOK_COR_INVOICE").toLongLong() + 1;
    for (int Notice = 0; Notice < 2; ++Notice) {
        Answers.Do([](TForm& Form) { Press(Qt::Key_Return, Qt::ControlModifier); });
        PressDue("acGenerateEInvoice");
        PressDue("acSendEInvoice");
        Answers.Click("acConfirm");
        PressDue("acCheckEInvoice");
    }
    EXPECT_EQ(There("SELECT LIST(E_INV_NUMBER) FROM NHIF_REPORT_MN_DATA").toString(),
              QString("%1,%2").arg(FirstNo).arg(FirstNo + 1));
    EXPECT_EQ(Gateway.Fund.Files().size(), 3);
    PressDue("acSpecBG");
    EXPECT_EQ(Papers, QList{1});

    // Every step can be repeated without doubling anything.
    RunAction(*Window, "acRefreshMNData");
    Open();
    EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA"), 2);
    EXPECT_FALSE(Find<TAction>(*Window, "acSendXML")->isEnabled());
}

TEST_F(MonthsEnd, AReportThatTellsTooLittleIsMadeAgain)
{
    Answers.Click("OK");
    PressDue("acLocalXMLGenerationLog");
    Answers.Click("OK");
    PressDue("acGenerateXML");
    Change("UPDATE PRESCRIPTION_ITEM SET PERIOD = PERIOD + 1"); // corrected after the file was made
    Answers.Do([](TForm&) { Press(Qt::Key_Return); });
    PressDue("acSendXML");
    EXPECT_EQ(Gateway.Fund.Files().size(), 0);
    for (const int Notices : {2, 4}) { // the second report needs notices of its own
        Answers.Click("OK");
        Notices == 2 ? PressDue("acGenerateXML") : RunAction(*Window, "acGenerateXML");
        PressDue("acSendXML");
        Answers.Click("acConfirm");
        PressDue("acCheckXML");
        PressDue("acRefreshMNData");
        EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA"), Notices);
    }

    Change("UPDATE NHIF_REPORT_XML_DATA SET XML_GENERATE_DATE = FROM_DATE"); // before the period's last sales
    Window->SetPeriod(There("SELECT MIN(FROM_DATE) FROM NHIF_REPORT_XML_DATA").toDate());
    EXPECT_TRUE(Find<QLabel>(*Window, "lblReportState")->text().contains("преди края на периода"));
    Answers.Click("OK");
    PressDue("acLocalXMLGenerationLog");

    // The file was made before the period's end, but the pharmacy was closed on the last day.
    Change(R"(INSERT INTO NHIF_REPORT_XML_DATA (ID, FROM_DATE, TO_DATE, XML_GENERATE_DATE, PIS_FILE_ID)
              VALUES (9001, '2020-01-01', '2020-01-15 23:59:59', '2020-01-14 18:00', '77'))");
    Window->SetPeriod({2020, 1, 1});
    EXPECT_TRUE(Find<QLabel>(*Window, "lblReportState")->text().contains("изпратен под номер 77"));
}

TEST_F(MonthsEnd, OnlyWhatTheFundHasInItsLastReportGoesBackToIt)
{
    const auto Claimed = [&](TFundClaim::EStorno Storno) {
        return TFundClaim(DM->MainTransaction, First, Last, Storno).Sums().Fund;
    };
    const auto ReportAgain = [&] {
        Answers.Click("OK");
        RunAction(*Window, "acGenerateXML");
        PressDue("acSendXML");
    };
    const auto CheckNext = [&](const char* IsChecked) {
        Change("UPDATE OR INSERT INTO PRESCRIPTION_ADD (ID, IS_CHECKED) VALUES (:ID, :IS)",
               {{"ID", NextToReturn()}, {"IS", IsChecked}});
    };
    const Currency Refused = Claimed(TFundClaim::OnlyStorned);
    CheckNext("F");
    ReportAgain();
    CheckNext("T"); // too late for this report
    BringOneBack();
    EXPECT_EQ(Claimed(TFundClaim::OnlyStorned), Refused);
    BringOneBack();
    EXPECT_GT(Claimed(TFundClaim::OnlyStorned), Refused);
    Change("CREATE EXCEPTION DISK_FULL 'full'");
    Change("CREATE TRIGGER NOTHING_FORGOTTEN FOR SALE_ITEM BEFORE UPDATE AS BEGIN EXCEPTION DISK_FULL; END");
    Answers.Click("OK");
    Answers.Click("OK"); // the fund has the report, but that can't be stored here
    RunAction(*Window, "acGenerateXML");
    PressDue("acSendXML");
    const QString FundNo = Gateway.Fund.Files().last().No;
    EXPECT_TRUE(Answers.Seen().last().contains("под номер " + FundNo)) << Answers.Seen().last().toStdString();
    EXPECT_GT(Claimed(TFundClaim::OnlyStorned), Refused);
    Change("DROP TRIGGER NOTHING_FORGOTTEN");
    Answers.Click("Yes");
    Answers.Do(Entering(FundNo));
    PressDue("acSendXML");
    EXPECT_EQ(Claimed(TFundClaim::OnlyStorned), Refused) << "the report is without it";
    EXPECT_EQ(Claimed(TFundClaim::WithStorned), Claimed(TFundClaim::Claimed) + Refused);

    BringOneBack();
    Answers.Click("OK");
    RunAction(*Window, "acGenerateXML");
    const Currency Earlier = Claimed(TFundClaim::OnlyStorned);
    BringOneBack(); // the file isn't made anew, so it still has this one
    const Currency Late = Claimed(TFundClaim::OnlyStorned) - Earlier;
    EXPECT_GT(Late, 0);
    Answers.Click("Yes");
    PressDue("acSendXML");
    EXPECT_EQ(Claimed(TFundClaim::OnlyStorned), Refused + Late);

    Answers.Click("acConfirm");
    PressDue("acCheckXML");
    PressDue("acRefreshMNData");
    BringOneBack();
    ReportAgain(); // doesn't change the notice that the fund pays by
    EXPECT_GT(Claimed(TFundClaim::OnlyStorned), Refused + Late);
}

TEST_F(MonthsEnd, WhatIsEnteredAfterTheReportIsInItsPapersOnceItIsMadeAgain)
{
    const auto Claimed = [&](TFundClaim::EScope Scope) {
        return TFundClaim(DM->MainTransaction, First, Last, TFundClaim::Claimed, Scope).Sums().Fund;
    };
    const auto MissingNos = [&] {
        Window->SetPeriod(First);
        return Find<QLabel>(*Window, "lblReportState")->text().section("№ ", 1).section(", въведени", 0, 0);
    };
    const QVariantList Late = GetQueryValue(R"(
        SELECT FIRST 1 S.ID, P.PRESCRIPTION_NO
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        JOIN PRESCRIPTION_ADD A ON A.ID = S.ID AND A.IS_CHECKED = 'T'
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        WHERE S.SALE_DATE >= :FIRST_DAY AND N.IS_STORNED IS DISTINCT FROM 'T')",
                                            {{"FIRST_DAY", First}})
                                  .toList();
    const auto Check = [&](const char* IsChecked) {
        Change("UPDATE PRESCRIPTION_ADD SET IS_CHECKED = :IS WHERE ID = :ID",
               {{"IS", IsChecked}, {"ID", Late[0]}});
    };
    const auto Report = [&] {
        Answers.Click("OK");
        RunAction(*Window, "acGenerateXML");
        PressDue("acSendXML");
    };
    const Currency Whole = Claimed(TFundClaim::Whole);
    Check("F");
    Report();
    const Currency Reported = Claimed(TFundClaim::AsReported);
    EXPECT_LT(Reported, Whole);
    Check("T");
    EXPECT_EQ(Claimed(TFundClaim::AsReported), Reported);
    EXPECT_EQ(Claimed(TFundClaim::Whole), Whole);
    EXPECT_EQ(MissingNos(), Late[1].toString());
    Report();
    EXPECT_EQ(Claimed(TFundClaim::AsReported), Whole);
    EXPECT_EQ(MissingNos(), "");
}

TEST_F(MonthsEnd, OnceTheInvoiceIsSentNobodyIsToldToReportAgain)
{
    const int LateID = NextToReturn();
    const auto Check = [&](const char* IsChecked) {
        Change("UPDATE OR INSERT INTO PRESCRIPTION_ADD (ID, IS_CHECKED) VALUES (:ID, :IS)",
               {{"ID", LateID}, {"IS", IsChecked}});
    };
    const auto State = [&] {
        Window->SetPeriod(First);
        return Find<QLabel>(*Window, "lblReportState")->text();
    };
    Check("F");
    ReportAndRefresh();
    Check("T");
    EXPECT_TRUE(State().contains("изпратете отчета отново"));
    Check("F");
    Window->SetPeriod(First);
    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    PressDue("acGenerateEInvoice");
    PressDue("acSendEInvoice");
    Check("T");
    EXPECT_TRUE(State().contains("Попитайте РЗОК"));
}

TEST_F(MonthsEnd, ARefusedReportLeavesTheOneBefore)
{
    for (int Times = 0; Times < 2; ++Times) {
        Answers.Click("OK");
        RunAction(*Window, "acGenerateXML");
        PressDue("acSendXML");
    }
    Gateway.Fund.RefusesReports = true;
    Answers.Click("acConfirm");
    PressDue("acCheckXML");
    EXPECT_TRUE(IsReportedToFund(NextToReturn()));
}

TEST_F(MonthsEnd, ANoticeOfTheReportBeforeDoesNotMeanThatARefusedOneIsTaken)
{
    const auto Check = [&] {
        Answers.Click("acConfirm");
        RunAction(*Window, "acCheckXML");
    };
    for (const bool Refuses : {false, true}) {
        Gateway.Fund.RefusesReports = Refuses;
        Answers.Click("OK");
        RunAction(*Window, "acGenerateXML");
        PressDue("acSendXML");
        if (!Refuses)
            Check();
    }
    RunAction(*Window, "acRefreshMNData");
    for (int Time = 0; Time < 2; ++Time) {
        Check(); // again, to read the errors
        EXPECT_TRUE(Find<QLabel>(*Window, "lblReportState")->text().contains("приема, но има известие"));
        EXPECT_TRUE(IsReportedToFund(NextToReturn()));
    }
}

class RefusedReport : public MonthsEnd {
protected:
    int Returned = 0;

    void SetUp() override
    {
        MonthsEnd::SetUp();
        Gateway.Fund.RefusesReports = true;
        Answers.Click("OK");
        RunAction(*Window, "acGenerateXML");
        PressDue("acSendXML");
        Returned = BringOneBack();
        EXPECT_TRUE(IsReportedToFund(Returned));
        Answers.Click("acConfirm");
        PressDue("acCheckXML");
        EXPECT_FALSE(IsReportedToFund(Returned));
        EXPECT_TRUE(IsCalledRefused());
    }
    bool IsCalledRefused()
    {
        return Find<QLabel>(*Window, "lblReportState")->text().contains("НЗОК не го приема");
    }
    void CheckSums()
    {
        EXPECT_EQ(Owed(TFundClaim::Claimed) + Owed(TFundClaim::OnlyStorned),
                  There("SELECT SUM(MN_TOTAL) FROM NHIF_REPORT_MN_DATA").value<Currency>());
    }
};

TEST_F(RefusedReport, MayBeTakenAfterAll)
{
    Gateway.Fund.RefusesReports = false;
    Answers.Click("acConfirm");
    RunAction(*Window, "acCheckXML");
    EXPECT_FALSE(IsCalledRefused());
    EXPECT_TRUE(IsReportedToFund(Returned));
    PressDue("acRefreshMNData");
    CheckSums();
}

TEST_F(RefusedReport, WasTakenWhenItsNoticeComes)
{
    Gateway.Fund.Process(Gateway.Fund.Files().last().Content);
    RunAction(*Window, "acRefreshMNData");
    EXPECT_FALSE(IsCalledRefused());
    CheckSums();
    Answers.Click("acConfirm");
    RunAction(*Window, "acCheckXML");
    EXPECT_FALSE(IsCalledRefused());
    CheckSums();
}

TEST_F(RefusedReport, IsNothingThatTheFundHas)
{
    // The corrected report is handed in on the fund's page.
    Answers.Click("OK");
    PressDue("acGenerateXML");
    const QTemporaryDir Folder;
    const QString File = Folder.filePath("saved.xml");
    Answers.Choose({File});
    Answers.Click("OK");
    RunAction(*Window, "acSaveXMLFile");
    const QVariant Patient = There(
        "SELECT MIN(ID) FROM CUSTOMER C WHERE ID > 1 AND NOT EXISTS (SELECT 1 FROM SALE WHERE CUSTOMER_ID = C.ID)");
    Change("UPDATE SALE SET CUSTOMER_ID = :PATIENT WHERE ID = :ID",
           {{"PATIENT", Patient}, {"ID", NextToReturn()}});
    EXPECT_TRUE(HasUnreportedPrescriptions(Patient.toInt())) << "this one may be refused, too";
    Gateway.Fund.Process(ReadFile(File));
    RunAction(*Window, "acRefreshMNData");
    EXPECT_FALSE(HasUnreportedPrescriptions(Patient.toInt()));
    EXPECT_FALSE(IsReportedToFund(Returned));
    EXPECT_TRUE(IsReportedToFund(NextToReturn()));
    CheckSums();
}

TEST_F(MonthsEnd, AnUploadWithoutAnswerIsNotSentTwice)
{
    Answers.Click("OK");
    PressDue("acLocalXMLGenerationLog");
    Answers.Click("OK");
    PressDue("acGenerateXML");
    Gateway.Fund.LosesNextAnswer = true;
    Answers.Click("OK"); // says that no answer came
    PressDue("acSendXML");
    EXPECT_FALSE(There("SELECT SENDING_SINCE FROM NHIF_REPORT_XML_DATA").isNull());

    // The user has found the report in the fund's portal.
    Answers.Click("Yes");
    Answers.Do(Entering(Gateway.Fund.Files().last().No));
    PressDue("acSendXML");
    EXPECT_EQ(Gateway.Fund.Files().size(), 1);
    Answers.Click("acConfirm");
    PressDue("acCheckXML");
    PressDue("acRefreshMNData");

    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    PressDue("acGenerateEInvoice");
    Gateway.Fault = TSimulatedGateway::EFault::Dead; // the invoice doesn't reach the fund
    Answers.Click("OK");
    PressDue("acSendEInvoice");
    Gateway.Fault = TSimulatedGateway::EFault::None;
    PressDue("acSendEInvoice");
    EXPECT_EQ(Gateway.Fund.Files().size(), 2);
}

TEST_F(MonthsEnd, WhereNothingIsCheckedTheLogSaysWhyNothingIsReported)
{
    Change("UPDATE PRESCRIPTION_ADD SET IS_CHECKED = 'F'");
    Change(
        "INSERT INTO PRESCRIPTION_ADD (ID, IS_CHECKED) SELECT ID, 'F' FROM PRESCRIPTION P WHERE NOT EXISTS (SELECT 1 FROM PRESCRIPTION_ADD A WHERE A.ID = P.ID)");
    Answers.Click("OK");
    PressDue("acLocalXMLGenerationLog");
    EXPECT_TRUE(Find<QTextEdit>(*Window, "reLog")->isVisible());
    EXPECT_TRUE(Find<QTextEdit>(*Window, "reLog")->toPlainText().contains("непроверени рецепти"));
}

TEST_F(MonthsEnd, ARefusedInvoiceIsIssuedAnewWithoutAQuestion)
{
    WriteEDocumentSetting("Invoice_Issuer.registration_by_VAT", "0"); // without VAT there is no such number
    WriteEDocumentSetting("Invoice_Issuer.issuer_bulstat_no_vat", "");
    ReportAndRefresh();
    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    PressDue("acGenerateEInvoice");
    PressDue("acSendEInvoice");
    Change(
        "UPDATE NHIF_REPORT_MN_DATA SET E_INV_PIS_RESULTS_STATUS_CODE = '7' WHERE E_INV_NUMBER IS NOT NULL");
    Open();
    Window->SetPeriod(There("SELECT MIN(DATE_FROM) FROM NHIF_REPORT_MN_DATA").toDate());
    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    PressDue("acGenerateEInvoice");
    EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA WHERE E_INV_NUMBER IS NOT NULL AND MONTHNOTIF_PIS_FILE_ID IS NULL"),
              1);
}

TEST_F(MonthsEnd, TheReportOnPaperLeavesItsNumberToTheElectronicInvoice)
{
    General.SetNZOK_REPORT_TYPE(1);
    TFundInvoice OnPaper = FindFundInvoice(First, Last);
    OnPaper.No = 300;
    IssueFundInvoice(OnPaper, First, Last);
    ReportAndRefresh();
    for (int Notice = 0; Notice < 2; ++Notice) { // for people insured here, and for foreigners
        Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
        PressDue("acGenerateEInvoice");
        PressDue("acSendEInvoice");
        Answers.Click("acConfirm");
        PressDue("acCheckEInvoice");
    }
    EXPECT_EQ(There("SELECT LIST(E_INV_NUMBER) FROM NHIF_REPORT_MN_DATA"), "300,301");
}

TEST_F(MonthsEnd, AnInvoiceThatTheFundDidNotTakeCanBeIssuedAnew)
{
    ReportAndRefresh();
    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    PressDue("acGenerateEInvoice");
    Change("UPDATE NHIF_REPORT_MN_DATA SET SENDING_SINCE = LOCALTIMESTAMP WHERE E_INV_NUMBER IS NOT NULL");
    Answers.Click("Yes"); // confirms that the fund doesn't have it
    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    RunAction(*Window, "acGenerateEInvoice");
    EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA WHERE SENDING_SINCE IS NOT NULL"), 0);
    PressDue("acSendEInvoice");
    EXPECT_EQ(Gateway.Fund.Files().size(), 2);
}

TEST_F(MonthsEnd, TwoWorkstationsDrawTwoNumbersAndANoticeFromAFileIsTheSame)
{
    ReportAndRefresh();
    const QVariantList Notices = GetQueryValue("SELECT MIN(ID), MAX(ID) FROM NHIF_REPORT_MN_DATA").toList();
    const TEInvoiceHead Head{50, N18Date(), "2203000001", "22-0301", {2024, 1, 15}};
    TSeenRows Seen;
    Seen.See({"NHIF_REPORT_MN_DATA"}, Notices[0]);
    IssueEInvoice(Notices[0].toInt(), Seen, Head, "A.XML");
    EXPECT_REFUSAL(IssueEInvoice(Notices[0].toInt(), Seen, Head, "A.XML"),
                   "Известието е обработено междувременно на")
        << "two have opened it";
    EXPECT_REFUSAL(IssueEInvoice(Notices[1].toInt(), {}, Head, "B.XML"), "Вече има документ към НЗОК с номер")
        << "the number is taken";
    EXPECT_TRUE(
        GetQueryValue("SELECT E_INV_NUMBER FROM NHIF_REPORT_MN_DATA WHERE ID = :ID", {{"ID", Notices[1]}})
            .isNull());
    for (const QVariant& Day : {QVariant(QDate(2006, 5, 2)), QVariant()}) // the older series had a 50, too
        Change(
            "INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, IS_INVOICE) VALUES (NEXT VALUE FOR RZOK_INVOICE_ID, 50, :DAY, 'F')",
            {{"DAY", Day}});
    IssueEInvoice(Notices[0].toInt(), {}, {51, N18Date(), "2203000001", "22-0301", {2024, 1, 15}}, "A.XML");
    EXPECT_EQ(There("SELECT INVOICE_NO FROM RZOK_INVOICE ORDER BY ID DESC ROWS 1"), 51) << "a copy of it";
    EXPECT_EQ(RowsOf("RZOK_INVOICE WHERE INVOICE_NO = 50 AND INVOICE_DATE = '2006-05-02'"), 1);

    // The second notice is deleted, then loaded from a file, and then fetched from the fund again.
    const QTemporaryDir Folder;
    const QString File = Folder.filePath("notice.xml");
    SaveStoredFileToDisk(
        GetQueryValue("SELECT MONTHNOTIF_FILE_STORE_ID FROM NHIF_REPORT_MN_DATA WHERE ID = :ID",
                      {{"ID", Notices[1]}})
            .toInt(),
        File);
    Change("DELETE FROM NHIF_REPORT_MN_DATA WHERE ID = :ID", {{"ID", Notices[1]}});
    const QByteArray Own = ReadFile(File);
    WriteFile(File,
              [&](QIODevice& To) { WriteAll(To, QByteArray(Own).replace("2203000001", "2203000002")); });
    EXPECT_REFUSAL(LoadNoticeFile(File), "Известието не е за тази аптека") << "of another pharmacy";
    WriteFile(File, [&](QIODevice& To) { WriteAll(To, Own); });
    LoadNoticeFile(File);
    EXPECT_THROW(LoadNoticeFile(File), ENoticeExists);
    RunAction(*Window, "acRefreshMNData");
    EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA"), 2);
    EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA WHERE CLAIM_ID_HASH IS NULL"), 0);

    QString Credit = QString::fromUtf8(Own).replace("INV_APT", "CN_APT");
    Credit.replace(QRegularExpression("<monthly_notification_num>\\d+"), "<monthly_notification_num>9901");
    WriteFile(File, [&](QIODevice& To) { WriteAll(To, Credit.toUtf8()); });
    LoadNoticeFile(File);
    EXPECT_LT(There("SELECT MN_TOTAL FROM NHIF_REPORT_MN_DATA WHERE MN_NUMBER = '9901'").value<Currency>(),
              Currency());
    Change("DELETE FROM NHIF_REPORT_MN_DATA WHERE MN_NUMBER = '9901'");

    for (const char* Bad :
         {"no xml", "<n><monthly_notification_num>9</monthly_notification_num></n>",
          "<n><monthly_notification_num>9</monthly_notification_num><inv_summ>1,5</inv_summ></n>"}) {
        WriteFile(File, [&](QIODevice& Target) { WriteAll(Target, Bad); });
        EXPECT_THROW(LoadNoticeFile(File), EError) << Bad;
    }
    EXPECT_EQ(RowsOf("NHIF_REPORT_MN_DATA"), 2);
}

TEST_F(MonthsEnd, AnExpertMendsTheReportAsLongAsItStaysXML)
{
    Answers.Click("OK");
    PressDue("acLocalXMLGenerationLog");
    Answers.Click("OK");
    PressDue("acGenerateXML");

    General.SetAdminPassword(TSecret("тайна"));
    Answers.Do(Entering("тайна"));
    Answers.CloseWith(mrOk);
    QTest::mouseDClick(Window.get(), Qt::LeftButton, {}, QPoint(10, Window->height() - 12));
    Answers.Do([&](TForm& Form) {
        auto& Text = *Find<QPlainTextEdit>(Form, "seXMLData");
        EXPECT_TRUE(Text.toPlainText().contains("<Reporting"));
        Text.setPlainText("<Reporting>");
        Answers.Click("OK");
        RunAction(Form, "acConfirm");
        EXPECT_EQ(Form.ModalResult(), mrNone) << "he stays with his mistake";
        Text.setPlainText("<Reporting/>");
        RunAction(Form, "acConfirm");
    });
    Answers.Click("OK");
    RunAction(*Window, "acUpdateXMLReportFile");
    EXPECT_EQ(FileStoreLoad(There("SELECT XML_FILE_STORE_ID FROM NHIF_REPORT_XML_DATA").toInt()),
              "<Reporting/>");
}

TEST_F(MonthsEnd, ThePharmacysDataAreEnteredInTheSettingsOrBesideThem)
{
    General.SetSpecCity("София");
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Find<QLineEdit>(Form, "edCity")->text(), "София");
        Find<QLineEdit>(Form, "edCity")->setText("Перник");
        RunAction(Form, "acCancel");
    });
    EXPECT_FALSE(ShowNZOKSpecDataWindow());
    EXPECT_EQ(General.SpecCity(), "София");

    TSettingsPages Pages({&General});
    Answers.Do([](TForm& Form) {
        Find<QLineEdit>(Form, "edCity")->setText("");
        RunAction(Form, "acSelectPharmacist");
        RunAction(Form, "acOk");
    });
    Answers.CloseWith(mrOk); // the first of the users who are pharmacists
    EXPECT_TRUE(ShowNZOKSpecDataWindow(&Pages));
    EXPECT_EQ(General.SpecCity(), "София") << "until the settings are confirmed";
    Pages.Apply();
    EXPECT_EQ(General.SpecCity(), "");
    EXPECT_EQ(There("SELECT NAME FROM APP_USER WHERE USER_UIN = '" + General.SpecMasterPharmacistUIN() + "'"),
              General.SpecMasterPharmacistName());

    Change("UPDATE NHIF_EDOC_SETTINGS SET NAME = 'of an older version' WHERE NAME CONTAINING 'last_name'");
    Answers.Do([&](TForm& Form) {
        TDataSet& Rows = GridRows(Form);
        EXPECT_EQ(Rows.RowCount(), 18) << "what is missing comes back";
        EXPECT_REFUSAL(EnterCell(Rows, 0, "SETTING_DATA", ""), "Минималната дължина на данните за полето")
            << "one character at least";
        Rows.Cancel();
        EnterCell(Rows, 7, "SETTING_DATA", "999900109");
        Form.CloseWith(mrOk);
    });
    ShowEDocumentSettingsWindow();
    EXPECT_EQ(ReadEDocumentSetting("Invoice_Issuer.issuer_bulstat"), "999900109");

    General.SetNAME("Нова фирма АД");
    EnsureEDocumentSettings();
    EXPECT_EQ(ReadEDocumentSetting("Invoice_Issuer.company_name"), "Нова фирма АД");
    EXPECT_EQ(ReadEDocumentSetting("Invoice_Issuer.legal_form"), "7") << "as it was typed there";
}

TEST(FundViews, ATextInANoticeStaysAText)
{
    const TXMLDocument Notice = TXMLDocument::FromText(
        "<n><inv_type>&lt;img src='http://x'&gt;</inv_type><monthly_notification_details><activity_code>A&amp;B</activity_code>"
        "</monthly_notification_details></n>");
    const QString Page = MonthNotificationToHTML(Notice);
    EXPECT_TRUE(Page.contains("&lt;img") && Page.contains("A&amp;B"));
    EXPECT_FALSE(Page.contains("<img"));

    const QString Note = EInvoiceToHTML(
        TXMLDocument::FromText("<i><Main_Fin_Doc><document_no>12</document_no></Main_Fin_Doc></i>"),
        "Известие");
    EXPECT_TRUE(Note.contains("Към док. №"));
}

TEST(FundViews, ALegalFormIsAWholeWord)
{
    const std::pair<const char*, const char*> Names[] = {
        {"Аптека Тавория ЕООД", "ЕООД"}, {"САДИНА ЕТ", "ЕТ"}, {"ООД \"Липа\"", "ООД"}, {"Етажи", ""}};
    for (const auto& [Name, Form] : Names)
        EXPECT_EQ(LegalFormOf(Name), Form) << Name;
}
