#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/nzok-reporting/half-month/ReportDocumentsForm.h"
#include "Src/nzok-reporting/notices/EDocumentSettings.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

// The last half-month of the sample, and the fund behind the gateway.
class MonthsEnd : public TOpenPharmacyTest, protected TAtTheKeyboard {
protected:
    MonthsEnd()
    {
        GetHalfMonthPeriod(N18Date(), First, Last);
        GetHalfMonthPeriod(First.addDays(-1), First, Last);
        General.SetCompanyNZOKIBANBankAccount("BG80BNBG96611020345678");
        EnsureEDocumentSettings();
        for (const char* Name : {"legal_form", "address_by_contract", "address_by_activity", "issuer_bulstat",
                                 "issuer_bulstat_no_vat"})
            WriteEDocumentSetting(QString("Invoice_Issuer.") + Name, "7");
        Change("UPDATE DOCTOR SET PRACTICE_NO = '2201111001' WHERE PRACTICE_NO = '22011'");
        FundReportingHooks.RunSpecification = [this](bool OfForeigners, bool IsCorrection, QDate, QDate) {
            Papers << (OfForeigners ? 2 : 1) + (IsCorrection ? 2 : 0);
        };
        Open();
        Window->SetPeriod(First);
    }
    ~MonthsEnd() override { FundReportingHooks = {}; }

    // The files at the fund, the claim with its returns, and the papers must agree. When notices have told
    // what the fund pays, a later report no longer changes that.
    void TearDown() override
    {
        const QVariant Told = GetQueryValue(R"(
            SELECT FIRST 1 R.XML_TOTAL_REIMB
            FROM NHIF_REPORT_XML_DATA R
            WHERE CAST(R.FROM_DATE AS DATE) = :SINCE AND R.PIS_FILE_ID IS NOT NULL
              AND R.PIS_RESULTS_STATUS_CODE IS DISTINCT FROM '7'
              AND NOT EXISTS (SELECT 1 FROM NHIF_REPORT_MN_DATA N WHERE N.DATE_FROM >= :SINCE AND N.ID <= R.LAST_NOTICE_ID)
            ORDER BY R.ID DESC)",
                                            {{"SINCE", First}});
        if (Told.isNull())
            return;
        EXPECT_EQ(Owed(TFundClaim::Claimed) + Owed(TFundClaim::OnlyStorned), Told.value<Currency>());
        EXPECT_EQ(Owed(TFundClaim::WithStorned), Told.value<Currency>());
    }

    void Open()
    {
        Window = std::make_unique<TNZOKReportDocumentsForm>();
        Window->show();
        Return(*Window);
    }

    // Presses Enter. The window must have selected this button as the next step.
    void PressDue(const char* Action)
    {
        Return(*Window);
        ASSERT_EQ(Window->focusWidget(), ButtonOf(*Find<TAction>(*Window, Action)))
            << Action << ", but " << Window->focusWidget()->objectName().toStdString();
        QTest::keyClick(Window->focusWidget(), Qt::Key_Return);
    }
    // The first prescription that wasn't taken back yet.
    int NextToReturn() const
    {
        return GetQueryValue(R"(SELECT MIN(S.ID)
                             FROM SALE S
                             JOIN PRESCRIPTION P ON P.ID = S.ID
                             JOIN N18_SALE N ON N.ID = S.ID
                             WHERE S.SALE_DATE >= :SINCE AND S.CUSTOMER_ID > 0 AND N.IS_STORNED IS DISTINCT FROM 'T')",
                             {{"SINCE", First}})
            .toInt();
    }
    int BringOneBack() const
    {
        const int SaleID = NextToReturn();
        ChangeDatabase({lkSales}, [&] {
            ExecSQL(
                "INSERT INTO SALE_COR (ID, SALE_ID, DOCUMENT_DATE) VALUES (NEXT VALUE FOR SALE_COR_ID, :ID, :NOW)",
                {{"ID", SaleID}, {"NOW", N18Now()}});
            MarkN18SaleStorned(SaleID, true);
        });
        return SaleID;
    }

    // The sum that the fund owes by the claim.
    Currency Owed(TFundClaim::EStorno Storno) const
    {
        const TClaimSums Sums =
            TFundClaim(DM->MainTransaction, First, Last, Storno, TFundClaim::AsReported).Sums();
        return Sums.Fund + Sums.Fees;
    }

    void ReportAndRefresh()
    {
        Answers.Click("OK");
        PressDue("acLocalXMLGenerationLog");
        Answers.Click("OK");
        PressDue("acGenerateXML");
        PressDue("acSendXML");
        Answers.Click("acConfirm");
        PressDue("acCheckXML");
        PressDue("acRefreshMNData");
    }

    QDate First, Last;
    TTestGateway Gateway;
    std::unique_ptr<TNZOKReportDocumentsForm> Window;
    QList<int> Papers;
};
