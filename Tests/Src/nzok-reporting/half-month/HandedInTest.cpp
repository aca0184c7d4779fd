#include "Tests/Src/nzok-reporting/half-month/MonthsEnd.h"

#include "Platform/files/Files.h"
#include "Src/documents/FundReports.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Src/nzok-reporting/documents/FundInvoice.h"
#include "Src/nzok-reporting/documents/SentReports.h"
#include "Src/nzok-reporting/file/FundReport.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Tests/Peers/gateway/ToolServer.h"

#include <QRegularExpression>
#include <QTemporaryDir>

namespace {

enum class EWay { Gateway, ToolServer, FromAFolder, SavedAndUploaded };
enum class EReturn { BeforeItGoes, BeforeTheNotice, AfterTheNotice };
enum class ESecond { None, OnlyLookedAt, TakesItsPlace };

class HandedIn : public MonthsEnd, public testing::WithParamInterface<EWay> {
protected:
    HandedIn() : Port(LumethToolsPort, Server.Port())
    {
        GeneralOptions->SetNZOK_REPORT_TYPE(1);
        GeneralOptions->Save();
        TFundInvoice Invoice = FindFundInvoice(First, Last);
        IssueFundInvoice(Invoice, First, Last);
        Document = Invoice.ID;
    }

    bool IsFromTheWindow() const
    {
        return GetParam() == EWay::Gateway || GetParam() == EWay::SavedAndUploaded;
    }

    void MakeInTheWindow()
    {
        Answers.Click("OK");
        RunAction(*Window, "acGenerateXML");
    }
    void Make()
    {
        if (IsFromTheWindow())
            return MakeInTheWindow();
        TNZOKUpdateProcessForm Log("");
        File = MakeFundReport({.InvoiceNo = "7", .InvoiceDate = N18Date(), .First = First, .Last = Last},
                              Folder.path(), Log)
                   .FileName;
    }

    void HandIn(bool IsOutdated, bool IsAgain)
    {
        switch (GetParam()) {
        case EWay::Gateway:
            if (IsOutdated)
                Answers.Click("Yes"); // sends the outdated file all the same
            RunAction(*Window, "acSendXML");
            AtFund = Gateway.Fund.Files().last().Content;
            return;
        case EWay::ToolServer:
            if (IsAgain)
                Answers.Click("Yes");
            Answers.Click("OK");
            SendReportFile(Document, File);
            break;
        case EWay::FromAFolder:
            break;
        case EWay::SavedAndUploaded:
            File = Folder.filePath("saved.xml");
            Answers.Choose({File});
            Answers.Click("OK");
            RunAction(*Window, "acSaveXMLFile");
            break;
        }
        AtFund = ReadFile(File);
    }

    void ForgetReports() const
    {
        for (const char* Table : {"FUND_REPORT", "RZOK_REPORT_STAT", "NHIF_REPORT_XML_DATA",
                                  "NHIF_REPORT_MN_DATA", "RZOK_SERVICES"})
            Change(QString("DELETE FROM ") + Table);
        Change("UPDATE SALE_ITEM SET IS_STORNED = 'F'");
    }

    TSimulatedToolServer Server;
    const QScopedValueRollback<quint16> Port;
    const QTemporaryDir Folder;
    int Document;
    QString File;
    QByteArray AtFund;
};

} // namespace

TEST_P(HandedIn, WhatTheFundWasToldLessWhatGoesBackIsTheClaim)
{
    for (const EReturn When : {EReturn::BeforeItGoes, EReturn::BeforeTheNotice, EReturn::AfterTheNotice})
        for (const ESecond Second : {ESecond::None, ESecond::OnlyLookedAt, ESecond::TakesItsPlace}) {
            SCOPED_TRACE(
                QString("return %1, second report %2").arg(int(When)).arg(int(Second)).toStdString());
            ForgetReports();
            Window->SetPeriod(First);
            int Returned = 0;
            const auto ReturnIf = [&](EReturn Now) {
                if (When == Now)
                    Returned = BringOneBack();
            };
            Make();
            if (GetParam() == EWay::FromAFolder)
                AskWhetherReportIsHandedIn(First);
            ReturnIf(EReturn::BeforeItGoes);
            HandIn(When == EReturn::BeforeItGoes, false);
            ReturnIf(EReturn::BeforeTheNotice);
            if (Second == ESecond::OnlyLookedAt)
                MakeInTheWindow();
            if (Second == ESecond::TakesItsPlace) {
                Make();
                if (GetParam() == EWay::FromAFolder) {
                    if (Returned)
                        Answers.Click("Yes");
                    AskWhetherReportIsHandedIn(First);
                }
                HandIn(false, true);
            }
            Gateway.Fund.Process(AtFund);
            RefreshNotices(First, Last, [](int, int) {});
            ReturnIf(EReturn::AfterTheNotice);

            static const QRegularExpression Total(" totalValueOfDrugs=\"([^\"]*)\"");
            EXPECT_EQ(Owed(TFundClaim::Claimed) + Owed(TFundClaim::OnlyStorned),
                      Currency::FromString(Total.match(QString::fromUtf8(AtFund)).captured(1)));
            const bool IsTold = Second != ESecond::TakesItsPlace || When == EReturn::AfterTheNotice;
            EXPECT_EQ(IsReportedToFund(Returned), IsTold);
            EXPECT_EQ(Owed(TFundClaim::OnlyStorned) > Currency(), IsTold);
        }
}

TEST_P(HandedIn, AReportFromBeforeItsLinesWereKeptStaysWhatTheFundHas)
{
    ForgetReports();
    Window->SetPeriod(First);
    Make();
    HandIn(false, false);
    Change("DELETE FROM FUND_REPORT");
    Change("UPDATE NHIF_REPORT_XML_DATA SET FUND_REPORT_ID = NULL");

    QList<int> Returned{BringOneBack()};
    MakeInTheWindow(); // this file is never sent
    Returned << BringOneBack();
    Gateway.Fund.Process(AtFund);
    RefreshNotices(First, Last, [](int, int) {});
    Returned << BringOneBack();
    for (const int SaleID : Returned) {
        EXPECT_TRUE(IsReportedToFund(SaleID));
        EXPECT_EQ(RowsOf(QString("SALE_ITEM WHERE IS_STORNED = 'F' AND SALE_ID = %1").arg(SaleID)), 0);
    }
    static const QRegularExpression Total(" totalValueOfDrugs=\"([^\"]*)\"");
    EXPECT_EQ(Owed(TFundClaim::Claimed) + Owed(TFundClaim::OnlyStorned),
              Currency::FromString(Total.match(QString::fromUtf8(AtFund)).captured(1)));
}

INSTANTIATE_TEST_SUITE_P(, HandedIn,
                         testing::Values(EWay::Gateway, EWay::ToolServer, EWay::FromAFolder,
                                         EWay::SavedAndUploaded));
