// Filtering and sorting a list of 100,000 objects behind a grid, as a user does by typing and clicking. It
// may take three times as long as the same comparisons written in C++.
#include "Library/DVObjectDataSet/ObjectList.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/values/Published.h"

#include <benchmark/benchmark.h>

#include <QCollator>

#include <numeric>
#include <random>

class TBenchLine : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(QString, Name)
    PUBLISHED(Currency, Price)
    PUBLISHED(QDate, Expires)
};

namespace {

TObjectList<TBenchLine>& Lines()
{
    static TObjectList<TBenchLine> List{{{"NAME", "Name", 60}, {"PRICE", "Price"}, {"EXPIRES", "Expires"}}};
    std::mt19937 Random(1);
    while (List.Count() < 100'000) {
        TBenchLine& Line = List.Add();
        Line.SetName(QString("%1спирин %2")
                         .arg(QChar(static_cast<ushort>(u'А' + Random() % 32)))
                         .arg(Random() % 100'000));
        Line.SetPrice(Currency::FromUnits(Random() % 1'000'000));
        Line.SetExpires(QDate(2024, 1, 1).addDays(Random() % 1000));
    }
    return List;
}

using TRows = std::vector<const TBenchLine*>;

TRows Choose(auto Passes)
{
    TRows Rows;
    for (const TBenchLine& Line : Lines())
        if (Passes(Line))
            Rows.push_back(&Line);
    return Rows;
}

void Sort(TRows& Rows, auto Before)
{
    std::sort(Rows.begin(), Rows.end(), [&](const auto* A, const auto* B) { return Before(*A, *B); });
}

void ByHand(benchmark::State& State, auto Make)
{
    for (auto _ : State)
        benchmark::DoNotOptimize(Make());
}

void ByView(benchmark::State& State, const QString& Filter, const QString& Order)
{
    TObjectView View;
    View.Open(Lines());
    for (auto _ : State) {
        View.SetIndexFieldNames("");
        View.SetFiltered(false);
        View.SetFilter(Filter);
        View.SetFiltered(!Filter.isEmpty());
        View.SetIndexFieldNames(Order);
        benchmark::DoNotOptimize(View.Value(0, "NAME"));
    }
    State.counters["rows"] = View.RowCount();
}

bool IsDear(const TBenchLine& Line)
{
    return Line.Price() > Currency(50);
}

void FilterByHand(benchmark::State& State)
{
    ByHand(State, [] { return Choose(IsDear); });
}
void FilterByView(benchmark::State& State)
{
    ByView(State, "PRICE > 50", "");
}

void SortByHand(benchmark::State& State)
{
    ByHand(State, [] {
        TRows Rows = Choose([](const TBenchLine&) { return true; });
        Sort(Rows, [](const TBenchLine& A, const TBenchLine& B) { return A.Expires() < B.Expires(); });
        return Rows;
    });
}
void SortByView(benchmark::State& State)
{
    ByView(State, "", "EXPIRES");
}

void FilterAndSortByHand(benchmark::State& State)
{
    const QCollator Collator;
    ByHand(State, [&] {
        TRows Rows = Choose(IsDear);
        Sort(Rows, [&](const TBenchLine& A, const TBenchLine& B) {
            return Collator.compare(A.Name(), B.Name()) < 0;
        });
        return Rows;
    });
}
void FilterAndSortByView(benchmark::State& State)
{
    ByView(State, "PRICE > 50", "NAME");
}

BENCHMARK(FilterByHand)->Unit(benchmark::kMillisecond);
BENCHMARK(FilterByView)->Unit(benchmark::kMillisecond);
BENCHMARK(SortByHand)->Unit(benchmark::kMillisecond);
BENCHMARK(SortByView)->Unit(benchmark::kMillisecond);
BENCHMARK(FilterAndSortByHand)->Unit(benchmark::kMillisecond);
BENCHMARK(FilterAndSortByView)->Unit(benchmark::kMillisecond);

} // namespace

#include "Objects.moc"
