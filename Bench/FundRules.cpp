// Checking all of the fund's rules for a patient who has had a prescription every month for five years. It
// may take one and a half times as long as for a patient who has had none.

#include "Src/nzok-prescriptions/rules/FundRules.h"
#include "Bench/LargePharmacy.h"
#include "Platform/forms/Form.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nzok-prescriptions/model/Prescription.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int Months = 60;
using TMedicines = QList<std::pair<QString, QString>>; // their codes and diagnoses

// The patient's earlier medicines differ from today's, so that no rule asks anything.
const TMedicines Past = {{"HF101", "E03.9"}, {"BF105", "I25.1"}, {"NF101", "F33.1"}};
const TMedicines Today = {{"CF110", "I10"}, {"CF121", "I10"}, {"CF141", "E78.0"}};

int ArticleOf(const QString& Code)
{
    return GetQueryValue("SELECT MIN(ID) FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE", {{"CODE", Code}})
        .toInt();
}

void AddPastPrescription(int Patient, int MonthsAgo)
{
    const int SaleID = NextID("SALE_ID");
    const TParams Sale{{"ID", SaleID}, {"SOLD", N18Now().addMonths(-MonthsAgo).addDays(-3)}};
    ExecSQL(
        R"(INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO, CUSTOMER_ID, USER_ID, PAYMENT_TYPE_ID)
           VALUES (:ID, 2, :SOLD, :ID, :PATIENT, 11, 1))",
        Sale + TParams{{"PATIENT", Patient}});
    ExecSQL(
        R"(INSERT INTO PRESCRIPTION (ID, PRESCRIPTION_NO, DOCTOR_ID, PRESCRIPTION_TYPE_ID, PRESCRIPTION_DATE)
           VALUES (:ID, :ID, 1, 1, :SOLD))",
        Sale);
    for (const auto& [Code, MKB] : Past) {
        const TParams Item{{"ITEM", NextID("SALE_ITEM_ID")}};
        const QVariant Lot = GetQueryValue("SELECT MAX(ID) FROM DELIVERY_ITEM WHERE ARTICLEID = :ID",
                                           {{"ID", ArticleOf(Code)}});
        ExecSQL(
            R"(INSERT INTO SALE_ITEM (ID, SALE_ID, ARTICLE_ID, DELIVERY_ITEM_ID, GIVEN_QUANTITY, UNIT_SALE_PRICE)
               SELECT :ITEM, :SALE, ARTICLEID, ID, 1, 1 FROM DELIVERY_ITEM WHERE ID = :LOT)",
            Item + TParams{{"SALE", SaleID}, {"LOT", Lot}});
        ExecSQL("UPDATE DELIVERY_ITEM SET QUANTITY = QUANTITY + 1 WHERE ID = :LOT", {{"LOT", Lot}});
        ExecSQL(
            R"(INSERT INTO PRESCRIPTION_ITEM (ID, MKB, PERIOD, PRESCRIBED_QUANTITY, UNIT_REIMBURSATION_PRICE)
               VALUES (:ITEM, :MKB, 30, 1, 0))",
            Item + TParams{{"MKB", MKB}});
    }
}

int NewPatient(int MonthsOfHistory)
{
    const int ID = GetMaxValue("ID", "CUSTOMER") + 1;
    ChangeDatabase({}, [&] {
        ExecSQL("INSERT INTO CUSTOMER (ID, NAME) VALUES (:ID, 'Пациент')", {{"ID", ID}});
        for (int Month = 0; Month < MonthsOfHistory; ++Month)
            AddPastPrescription(ID, Month);
    });
    return ID;
}

void AllRules(benchmark::State& State, int MonthsOfHistory)
{
    OpenPharmacy(EPharmacy::Large);
    TPrescription Prescription;
    Prescription.Customer.Load(NewPatient(MonthsOfHistory));
    Prescription.Customer.SetPatientEGN("8001010008");
    Prescription.Customer.SetBookLetNo("0000001");
    Prescription.Doctor.Load(1);
    Prescription.AssignNextPrescriptionNo();
    Prescription.SetAmbSheetNo("NEW");
    Prescription.SetAmbSheetPrescrNo("1");
    for (int Index = 0; const auto& [Code, MKB] : Today) {
        TPrescriptionItem& Line = Prescription.GetItem(Index++);
        Line.SetMKB(MKB);
        Line.SetArticle(ArticleOf(Code));
        Line.SetPrescribedQuantity(Line.AtomicFactor());
        Line.SetGivenQuantity(Line.AtomicFactor());
        Line.SetUnitSalePrice(Line.Article.MAX_PRICE());
    }
    Prescription.Recalculate();

    TForm::BeforeModal = [](TForm&) -> bool { throw EAssertion("A rule has a question"); };
    QString Field;
    int Index = -1;
    for (auto _ : State)
        if (!Validate(Prescription, Field, Index))
            State.SkipWithError("refused");
}

} // namespace

BENCHMARK_CAPTURE(AllRules, NewPatient, 0)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(AllRules, FiveYears, Months)->Unit(benchmark::kMillisecond)->UseRealTime();
