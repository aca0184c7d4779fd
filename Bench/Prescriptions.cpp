// Saving a prescription of three lines. It may take one and a
// half times as long as its bare statements with one commit.

#include "Bench/LargePharmacy.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/nzok-prescriptions/model/Prescription.h"

#include <QElapsedTimer>

#include <benchmark/benchmark.h>

namespace {

constexpr int Rounds = 30;

// Each line takes one unit of a medicine. Its stock is large enough for both benchmarks.
void FillIn(TPrescription& Prescription, const QStringList& Medicines)
{
    Prescription.Customer.Load(GetQueryValue("SELECT MIN(ID) FROM PATIENT WHERE ID > 1").toInt());
    Prescription.Doctor.Load(GetQueryValue("SELECT MIN(ID) FROM DOCTOR WHERE ID > 0").toInt());
    Prescription.UpdatePatientBookletID();
    Prescription.AssignNextPrescriptionNo();
    for (int Index = 0; Index < TPrescription::LineCount; ++Index) {
        TPrescriptionItem& Line = Prescription.GetItem(Index);
        Line.SetMKB("I10");
        Line.SetArticle(Medicines.value(Index).toInt());
        Line.SetPrescribedQuantity(1);
        Line.SetGivenQuantity(1);
        Check(Line.AutoDistributeQuantity(false, false), "The fund's store is empty");
        Line.SetUnitSalePrice(Line.Article.MAX_PRICE());
    }
    Prescription.Recalculate({.AskRaisePrice = false});
}

// Checks that the number is free, and adds a row to each table that every prescription needs.
void StoreBare(TPrescription& Prescription)
{
    ChangeDatabase({}, [&] {
        const TParams Key{{"ID", NextID("SALE_ID")}};
        const TParams Number{{"NUMBER", Prescription.PrescriptionNo()}};
        ExecSQL(
            R"(INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO, CUSTOMER_ID, USER_ID, PAYMENT_TYPE_ID)
               VALUES (:ID, 2, CURRENT_TIMESTAMP, :NO, :PATIENT, 11, 1))",
            Key + TParams{{"NO", NextDocumentNo(stFundSale)}, {"PATIENT", Prescription.Customer.ID()}});
        QueryHasRows("SELECT 1 FROM PRESCRIPTION WHERE PRESCRIPTION_NO = :NUMBER", Number);
        ExecSQL("INSERT INTO PRESCRIPTION (ID, PRESCRIPTION_NO, DOCTOR_ID) VALUES (:ID, :NUMBER, :DOCTOR)",
                Key + Number + TParams{{"DOCTOR", Prescription.Doctor.ID()}});
        for (const QString Table : {"PRESCRIPTION_ADD", "SALE_EXT_INFO", "SALE_RECEIVER"})
            ExecSQL("INSERT INTO " + Table + " (ID) VALUES (:ID)", Key);
        for (const TPrescriptionItem* Line : Prescription.Items()) {
            const int Lot = Line->Deliveries().first()->DeliveryItemID;
            const TParams Item{{"ITEM", NextID("SALE_ITEM_ID")}};
            Check(TakeQuantity(Lot, 1), "The lot is empty");
            ExecSQL(
                R"(INSERT INTO SALE_ITEM (ID, SALE_ID, ARTICLE_ID, DELIVERY_ITEM_ID, GIVEN_QUANTITY, UNIT_SALE_PRICE)
                   VALUES (:ITEM, :ID, :ARTICLE, :LOT, 1, 1))",
                Key + Item + TParams{{"ARTICLE", Line->Article.ID()}, {"LOT", Lot}});
            ExecSQL(R"(INSERT INTO PRESCRIPTION_ITEM (ID, MKB, PRESCRIBED_QUANTITY, UNIT_REIMBURSATION_PRICE)
                       VALUES (:ITEM, 'I10', 1, 0))",
                    Item);
        }
    });
}

void SaveThreeLines(benchmark::State& State, void (*Store)(TPrescription& Prescription))
{
    OpenPharmacy(EPharmacy::Large);
    N18Mode = false; // there is no fiscal device
    const QStringList Medicines = FillStringsFromQuery(R"(SELECT FIRST 3 S.ID
                                                          FROM ARTICLE_STOCK S
                                                          JOIN ARTICLE_NZOK N ON N.ID = S.ID
                                                          ORDER BY S.NZOK_LEFT DESC)",
                                                       "ID");
    for (auto _ : State) {
        TPrescription Prescription;
        FillIn(Prescription, Medicines);
        QElapsedTimer Clock;
        Clock.start();
        Store(Prescription);
        State.SetIterationTime(Clock.nsecsElapsed() / 1e9);
    }
}

} // namespace

BENCHMARK_CAPTURE(SaveThreeLines, Bare, StoreBare)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(Rounds);
BENCHMARK_CAPTURE(SaveThreeLines, Prescription, [](TPrescription& Prescription) { Prescription.Save(); })
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(Rounds);
