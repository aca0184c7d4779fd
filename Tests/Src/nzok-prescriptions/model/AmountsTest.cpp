#include "Src/core/N18Mode.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"
#include "Tests/Src/report-catalogue/Printed.h"

#include <QRandomGenerator>
#include <QScopedValueRollback>

using testing::AllOf;
using testing::HasSubstr;

// Prescriptions of three medicines, each from several lots, at random prices and discounts. Their day is long
// before the sample's first sale.
class PrescriptionAmounts : public TOwnMedicinesTest {
protected:
    using TShares = std::pair<Currency, Currency>; // the patient's share and the fund's

    PrescriptionAmounts()
    {
        for (const int Pack : {1, 28, 30}) {
            Medicines += NewMedicine("900", "1", Pack, Pack == 28 ? 9 : 20);
            for (int Lot = 0; Lot < 25; ++Lot)
                NewLot(Medicines.last(), {.Units = 3 * Pack + 1});
        }
    }

    std::unique_ptr<TPrescription> AnyPrescription(int Method, bool HasDiscount)
    {
        auto Made = NewPrescription();
        Made->SetSaleDate({Day, {12, 0}});
        Made->SetDiscountMethodNumber(Method);
        Made->SetDiscount(HasDiscount ? Random.bounded(1500) / 100.0 : 0);
        for (const int Medicine : Medicines) {
            TPrescriptionItem& Line = Prescribe(*Made, Medicine, 1);
            Give(Line, Random.bounded(1, 3 * Line.AtomicFactor() + 1));
            const int Cents = Random.bounded(100, 9000);
            Line.SetUnitSalePrice(Currency(Cents) / 100);
            Line.SetUnitReimbursationPrice(Currency(Random.bounded(Cents)) / 100);
            Line.SetDiscount(Random.bounded(30.0));
        }
        Made->Recalculate();
        return Made;
    }

    static TShares SharesOf(const TPrescription& Prescription)
    {
        return {Prescription.PatientTotal(), Prescription.ReimbursationTotal()};
    }
    static TShares Selected(const QString& Sql, const TParams& Params)
    {
        const QVariantList Row = GetQueryValue(Sql, Params).toList();
        return {Row[0].value<Currency>(), Row[1].value<Currency>()};
    }
    static TShares Listed(const TPrescription& Prescription)
    {
        return Selected("SELECT * FROM SP_PRESCRIPTION_TOTAL(:ID)", {{"ID", Prescription.ID()}});
    }
    TShares Reported(const TPrescriptionItem& Line) const
    {
        return Selected(R"(SELECT SUM(CLIENT), SUM(FUND)
                           FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL)
                           WHERE SALE_ID = :SALE AND ARTICLE_ID = :ARTICLE)",
                        {{"SINCE", Day},
                         {"UNTIL", Day.addDays(1)},
                         {"SALE", Line.Prescription.ID()},
                         {"ARTICLE", Line.Article.ID()}});
    }

    std::string Report(const QString& Name, QVariantMap Values = {})
    {
        Values.insert(Name.startsWith("Дневен") ? QVariantMap{{"Day", Day}}
                                                : QVariantMap{{"dpStartDate", Day}, {"dpEndDate", Day}});
        Choose(Answers, Values);
        return Printed(Name) + ' ';
    }
    static std::string Money(Currency Amount) { return Format(" %.2f ", {Amount.ToDouble()}).toStdString(); }

    QRandomGenerator Random{105};
    QList<int> Medicines;
    const QDate Day{2001, 3, 5};
};

TEST_F(PrescriptionAmounts, AreTheSameInTheModelTheRowsTheListsAndOnTheReceipt)
{
    std::map<int, TShares> Paid;
    for (int Turn = 0; Turn < 24; ++Turn) {
        SCOPED_TRACE(Turn);
        General.SetPrescrItemCalc5SignsNZOK2019(Turn % 5 == 4);
        General.SetAllowRoundArtReimbInPrescr(Turn % 5 & 1);
        General.SetNHIFRoundUpReimb(Turn % 5 & 2);
        General.Save();
        const auto Made = AnyPrescription(1 + Turn % 2, Turn < 14);
        Made->Save();

        const auto Loaded = LoadPrescription(Made->ID());
        EXPECT_EQ(SharesOf(*Loaded), SharesOf(*Made));
        EXPECT_EQ(Listed(*Made), SharesOf(*Made));
        const TReceiptSource Receipt = Loaded->Receipt();
        EXPECT_EQ(Receipt.Total, Made->PatientTotal());

        Currency PatientInReports;
        for (const TPrescriptionItem* Line : Made->Items()) {
            const TShares OfLine{Line->PatientPrice(), Line->ReimbursationPrice()};
            const TReceiptLine& OnPaper = Receipt.Lines[Line->Index()];
            EXPECT_EQ(TShares(OnPaper.Total, OnPaper.FundShare), OfLine);
            Currency Rows;
            for (const TLotPart* Part : Loaded->GetItem(Line->Index()).Parts())
                Rows += Part->Row().Total;
            EXPECT_EQ(Rows, OfLine.first);

            const auto [Patient, Fund] = Reported(*Line);
            EXPECT_EQ(Fund, OfLine.second);
            EXPECT_TRUE(Made->Discount() > 0 || Patient == OfLine.first);
            PatientInReports += Patient;
        }
        EXPECT_EQ(PatientInReports, Made->PatientTotal());
        Paid[Made->ID()] = SharesOf(*Made);
    }
    for (const auto& [ID, Shares] : Paid) { // each keeps the settings of its time
        const auto Loaded = LoadPrescription(ID);
        Loaded->Recalculate();
        EXPECT_EQ(SharesOf(*Loaded), Shares);
        EXPECT_EQ(Listed(*Loaded), Shares);
    }
}

TEST_F(PrescriptionAmounts, ATieIsSettledAlikeAtTheCounterAndInTheDatabase)
{
    const auto Made = NewPrescription();
    Prescribe(*Made, StockedMedicine("6.03", "4"), 5, 16.5); // takes 0.33495 off each pack
    Made->Save();
    EXPECT_EQ(SharesOf(*Made), TShares(Leva("8.45"), 20));
    EXPECT_EQ(Listed(*Made), SharesOf(*Made));
}

TEST_F(PrescriptionAmounts, TheDaysReportsShowWhatTheDeviceRegisteredAlsoAfterAStorno)
{
    const QScopedValueRollback Mode(N18Mode, true);
    const QScopedValueRollback Hook(CreditNoteHooks.LoadPrescription, {LoadPrescription});
    const TCashDesk Desk;
    General.SetFullyPaidArtsBonusAmountBefore(Leva("2.4"));
    General.Save();
    SetFundData(Medicines[1], "IS_FULLY_PAID = 'T'");

    Currency Patient, Fund, Fees, Returned;
    for (int No = 0; No < 6; ++No) {
        const auto Made = AnyPrescription(1 + No % 2, No % 3 > 0);
        ASSERT_TRUE(CheckN18DeviceBeforeSale() && AssignN18DocumentUNP(Made->N18Document, Made->UserID()));
        Made->Save();
        ASSERT_TRUE(TPrescription::PrintPrescriptionReceiptByID(Made->ID()));
        EXPECT_EQ(Desk.Receipts().back().Total, Made->PatientTotal() + Made->ReimbursationTotal());
        if (No < 4) {
            Patient += Made->PatientTotal();
            Fund += Made->ReimbursationTotal();
            Fees += Leva("2.4");
            continue;
        }
        for (const char* Answer :
             {"OK", "acOk", "acOk", "OK"}) // confirms: as a whole, lines, reason, money in the till
            Answers.Click(Answer);
        ASSERT_TRUE(OpenStornoOfSale(Made->ID()));
        EXPECT_EQ(Desk.Receipts().back().Total, Made->PatientTotal());
        Returned += Made->ReimbursationTotal();
        Change("UPDATE SALE_COR SET DOCUMENT_DATE = :MOMENT WHERE SALE_ID = :ID",
               {{"MOMENT", QDateTime(Day, {18, 0})}, {"ID", Made->ID()}});
        for (const TPrescriptionItem* Line : Made->Items())
            EXPECT_EQ(Reported(*Line), TShares());
    }

    for (const char* Name :
         {"Дневен опис на продажбите - Подробно", "Дневен опис на продажбите - Обобщено",
          "Реализация за период от време - По дни", "Реализация за период от време - По позиции"}) {
        const std::string Text = Report(Name);
        EXPECT_THAT(Text.substr(Text.rfind("Общо")), AllOf(HasSubstr(Money(Patient)), HasSubstr(Money(Fund)),
                                                           HasSubstr(Money(Patient + Fund))))
            << Name;
    }
    EXPECT_THAT(Report("Справка за сторнирани стоки - НЗОК"), HasSubstr(Money(Returned)));
    EXPECT_THAT(Report("Статистика на корекциите"), HasSubstr(" Рецепта ")); // sales have such numbers, too
    EXPECT_THAT(Report("Рекапитулация"), HasSubstr(Money(Patient + Fund)));
    EXPECT_THAT(Report("Рекапитулация", {{"UseFixedBonusAmountData", true}}),
                HasSubstr(Money(Patient + Fund + Fees)));
    EXPECT_EQ(GetQueryValue("SELECT SUM(AMOUNT) FROM SP_CASH_MOVES(:ON_DAY, :ON_DAY)", {{"ON_DAY", Day}})
                  .value<Currency>(),
              Patient);
}
