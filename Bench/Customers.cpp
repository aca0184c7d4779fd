// Finding a customer among 30,000 by his card, his EGN, his name or its first letters. It may take one and a
// half times as long as the one statement that reads his rows by an index.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/customers/record/Customer.h"
#include "Src/customers/record/CustomerLookups.h"

#include <benchmark/benchmark.h>

namespace {

const QString HisRows = R"(SELECT FIRST 1 *
                           FROM CUSTOMER C
                           LEFT JOIN PATIENT P ON P.ID = C.ID
                           LEFT JOIN INVOICE I ON I.ID = C.ID
                           LEFT JOIN PATIENT_EU_INFO EU ON EU.ID = C.ID
                           LEFT JOIN CUSTOMER_ADD A ON A.ID = C.ID
                           LEFT JOIN SESPA_CUSTOMER S ON S.ID = C.ID
                           WHERE )";

const QString Cards = "SELECT FIRST 200 BARCODE TYPED FROM CUSTOMER WHERE BARCODE IS NOT NULL";
const QString EGNs = "SELECT FIRST 200 EGN TYPED FROM PATIENT WHERE ID > 1";
const QString Names = "SELECT FIRST 200 UPPER(NAME) TYPED FROM CUSTOMER WHERE ID > 1";
const QString Beginnings = "SELECT FIRST 200 UPPER(LEFT(NAME, 2)) TYPED FROM CUSTOMER WHERE ID > 1";
constexpr int RowsOfAPage = 30;

void FindEach(benchmark::State& State, const QString& KeysSql,
              const std::function<bool(const QString&)>& Find)
{
    OpenPharmacy(EPharmacy::Large);
    const QStringList Keys = FillStringsFromQuery(KeysSql, "TYPED");
    qsizetype At = 0;
    for (auto _ : State)
        if (!Find(Keys[At++ % Keys.size()]))
            State.SkipWithError("not found");
}

void Bare(benchmark::State& State, const QString& KeysSql, const QString& Condition)
{
    FindEach(State, KeysSql, [&](const QString& Key) {
        return !GetQueryValue(HisRows + Condition, {{"KEY", Key}}).isNull();
    });
}

void Typed(benchmark::State& State, const QString& KeysSql)
{
    TCustomer Customer;
    FindEach(State, KeysSql, [&](const QString& Key) { return Customer.LoadByIDEGNBarcodeOrName(Key); });
}

void FirstLettersBare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    TStatement Page(DM->MainTransaction, R"(SELECT C.ID, C.NAME, C.BARCODE, I.BULSTAT, P.EGN, P.TEL
                                            FROM CUSTOMER C
                                            LEFT JOIN INVOICE I ON I.ID = C.ID
                                            LEFT JOIN PATIENT P ON P.ID = C.ID
                                            WHERE UPPER(C.NAME) STARTING WITH :LETTERS
                                            ORDER BY C.NAME)");
    FindEach(State, Beginnings, [&](const QString& Letters) {
        Page.Bind("LETTERS", Letters);
        Page.Execute();
        int Rows = 0;
        for (; Rows < RowsOfAPage && Page.Fetch(); ++Rows)
            benchmark::DoNotOptimize(Page.Value(1));
        return Rows > 0;
    });
}

// Filters the list of customers as it does while the user types.
void FirstLettersInLookup(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    const TDocumentLookup Lookup = ClientLookup(true);
    const auto Rows = OpenQuery(Lookup.Sql, Lookup.Params);
    FindEach(State, Beginnings, [&](const QString& Letters) {
        Rows->SetFilter({{.Fields = {"ID", "NAME", "EGN", "BARCODE", "BULSTAT", "TEL"},
                          .Value = Letters,
                          .First = {"NAME"}}});
        Rows->Fetch(RowsOfAPage);
        for (int Row = 0; Row < RowsOfAPage && Row < Rows->KnownRows(); ++Row)
            benchmark::DoNotOptimize(Rows->Value(Row, 1));
        return Rows->KnownRows() > 0;
    });
}

} // namespace

BENCHMARK_CAPTURE(Bare, Card, Cards, "C.BARCODE = :KEY");
BENCHMARK_CAPTURE(Typed, Card, Cards);
BENCHMARK_CAPTURE(Bare, EGN, EGNs, "C.ID = (SELECT FIRST 1 ID FROM PATIENT WHERE EGN = :KEY)");
BENCHMARK_CAPTURE(Typed, EGN, EGNs);
BENCHMARK_CAPTURE(Bare, Name, Names, "UPPER(C.NAME) = :KEY");
BENCHMARK_CAPTURE(Typed, Name, Names);
BENCHMARK(FirstLettersBare);
BENCHMARK(FirstLettersInLookup);
