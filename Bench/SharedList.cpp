// Taking over 50,000 products of the shared list. It may take
// twice as long as the bare statements with their commit.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/partners/shared-list/SharedLists.h"
#include "Tests/Peers/partners/SharedListFixture.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int ProductCount = 50'000;

void Bare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Sample);
    for (auto _ : State)
        ChangeDatabase({}, [] {
            TStatement Product(DM->MainTransaction, R"(
                UPDATE OR INSERT INTO UPL_PRODUCT (ID, UPC, NAME, MANUFACTURER_ID, BARCODE1, BARCODE2, NHIF_CODE,
                                                   SHORT_NAME, UNIT, FORM, QUANTITY_IN_PACKAGE, IS_COLD_CHAIN,
                                                   IS_ACTIVE)
                VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
                MATCHING (UPC))");
            const QVariantList Alike{"ПРОДУКТ", 7, "380", "", "", "ПР", "5 мг", "табл.", 20, false, true};
            for (int At = 1; At <= ProductCount; ++At) {
                Product.Bind(0, -At);
                Product.Bind(1, QString("B%1").arg(At));
                for (int Value = 0; Value < Alike.size(); ++Value)
                    Product.Bind(2 + Value, Alike[Value]);
                Product.Execute();
            }
        });
}

void Update(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Sample);
    TTestSharedList Server;
    QString Products;
    for (int At = 1; At <= ProductCount; ++At)
        Products += QString(R"(<product><upc>P%1</upc><keys><key name="Barcode1" data="380" /></keys>
            <name>ПРОДУКТ</name><manufacturer_id>7</manufacturer_id><short_name>ПР</short_name><unit>5 мг</unit>
            <form>табл.</form><qty_in_package>20</qty_in_package><is_cold_chain>0</is_cold_chain>
            <is_active>1</is_active></product>)")
                        .arg(At);
    for (auto _ : State) {
        State.PauseTiming();
        Server.Look([&](TSharedListServer& It) {
            ++It.Lists["getProducts"].Version;
            It.Lists["getProducts"].Entries = Products;
        });
        State.ResumeTiming();
        UpdateSharedList(ESharedList::Products);
    }
}

} // namespace

BENCHMARK(Bare)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(Update)->Unit(benchmark::kMillisecond)->Iterations(3);
