#include "Src/core/database/DatabaseRoutines.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/report-catalogue/fund/Specification.h"
#include "Src/reports/ReportParameters.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Src/report-catalogue/Printed.h"

#include <QScopedValueRollback>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
using enum TOt4etPoNZOKDialog::EKind;

namespace {

// Three prescriptions of one half-month: for a medicine, for a
// foreigner's medical device, and one that the fund refuses.
struct SpecificationReport : TOpenPharmacyTest {
    SpecificationReport()
    {
        Change("UPDATE SALE SET SALE_DATE = DATEADD(-10 YEAR TO SALE_DATE) WHERE SALE_TYPE_ID = 2");
        Change(R"(UPDATE OR INSERT INTO TVN_ENV_VARS (VAR_NAME, VAR_VALUE)
                  VALUES ('Tvn2NZOKBonusFixedAmount', '2.50') MATCHING (VAR_NAME))");
        Change("UPDATE ARTICLE_NZOK SET IS_FULLY_PAID = 'T'");
        Change("UPDATE PRESCRIPTION_ADD SET IS_CHECKED = 'T'");
        Change("UPDATE N18_SALE SET IS_STORNED = 'F'");
        Change("UPDATE SALE_ITEM SET IS_STORNED = 'F'");
        Change("UPDATE PATIENT SET EGN = NULL WHERE ID = 28");
        Change(R"(INSERT INTO PATIENT_EU_INFO (ID, FIRST_NAME, LAST_NAME, COUNTRY_CODE)
                  VALUES (28, 'Анна', 'Новак', 'PL'))");
        for (const int Patient : {25, 28, 26})
            Change(R"(UPDATE SALE SET SALE_DATE = :DAY, CUSTOMER_ID = :PATIENT
                      WHERE ID = (SELECT MAX(ID) FROM SALE WHERE SALE_TYPE_ID = 2 AND SALE_DATE < :DAY))",
                   {{"DAY", First}, {"PATIENT", Patient}});
        Change(
            "UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID IN (SELECT ID FROM SALE WHERE CUSTOMER_ID = 26)");
    }

    std::string Print(const QString& Name, QDate Start, QDate End)
    {
        Choose(Answers, {{"dpStartDate", Start.startOfDay()}, {"dpEndDate", End.startOfDay()}});
        return Printed(Name);
    }
    std::string Print(const QString& Name) { return Print(Name, First, Last); }

    static std::string Money(Currency Amount) { return Format("%.2f", {Amount}).toStdString(); }

    const QDate First{2020, 3, 1}, Last{2020, 3, 15};
};

} // namespace

TEST_F(SpecificationReport, HasThePrescriptionsOfItsPatientsAndWhatTheFundOwes)
{
    const TFundClaim Claim(DM->MainTransaction, First, Last);
    for (const auto& [Patients, Whose, Name] :
         {std::tuple(EPatients::WithEGN, "5504129518", "Отчет по НЗОК (от 01.06.2009 г.)"),
          {EPatients::Foreign, "Анна", "Отчет по НЗОК (само чужденци от 01.06.2009 г.)"},
          {EPatients::WithEGN, "Изпълнени рецепти: 1", "Отчет по НЗОК (от 01.04.2016 г.)"}}) {
        const TClaimSums Sums = Claim.Sums(TFundClaim::Of(0, Patients));
        EXPECT_EQ(Sums.Prescriptions, 1);
        const std::string WithFees = Money(Sums.Fund + Currency(2.5));
        const std::string Text = Print(Name);
        EXPECT_THAT(Text, AllOf(HasSubstr(Whose), HasSubstr(Money(Sums.Fund)), Not(HasSubstr(WithFees)),
                                Not(HasSubstr("6809239486"))))
            << Name;
        GeneralOptions->SetIncludeIsFullyPaidDrugsToTotalValueOfDrugsInSpecAndShowIt(true);
        EXPECT_THAT(Print(Name), HasSubstr(WithFees)) << Name;
        GeneralOptions->SetIncludeIsFullyPaidDrugsToTotalValueOfDrugsInSpecAndShowIt(false);
    }
}

TEST_F(SpecificationReport, ListsWhatTheFundRefusedWhereThatIsAskedFor)
{
    const QString Refused = "6809239486", Claimed = "5504129518";
    const auto Lists = [](const std::string& Text, const QString& EGN) {
        return Text.find(EGN.toStdString()) != Text.npos;
    };
    const std::string Correction = Print("Коригираща спецификация");
    EXPECT_TRUE(Lists(Correction, Refused) && !Lists(Correction, Claimed));

    // The menu runs the report in the same way, with the dialog's choices.
    const QScopedValueRollback Running(IsNZOKSpecificationRunning, true);
    TReportParameters& Shared = SharedReportParameters();
    Shared.Clear();
    Shared.SetParameterValue("StartDate", First);
    Shared.SetParameterValue("EndDate", Last);
    Shared.SetParameterValue("UseStornedPrescriptionItems", "T");
    Shared.SetParameterValue("NZOKInvoiceNo", "4711");
    const std::string Before = Printed("Отчет по НЗОК (от 01.06.2009 г.)");
    Shared.Clear();
    EXPECT_TRUE(Lists(Before, Refused) && Lists(Before, Claimed));
    EXPECT_THAT(Before, HasSubstr("към финансов отчет № 4711"));
}

TEST_F(SpecificationReport, PutsFreeMedicinesIntoNoSumThatTheFundOwesThePharmacy)
{
    Change("UPDATE ARTICLE_NZOK SET IS_FREE = 'T', IS_FULLY_PAID = 'F'");
    const QScopedValueRollback Extended(IsNZOKSpecificationExtended, true);
    const TClaimSums Sums =
        TFundClaim(DM->MainTransaction, First, Last).Sums(TFundClaim::Of(1, EPatients::WithEGN));
    EXPECT_THAT(Print("Отчет по НЗОК (от 01.06.2009 г.)"),
                HasSubstr("ДДС " + Money(ToCents(Sums.Paid) - ToCents(Sums.PaidNoVAT)) + ' ' +
                          Money(ToCents(Sums.Fund) - ToCents(Sums.FundNoVAT))));
}
