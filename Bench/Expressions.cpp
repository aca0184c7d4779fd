// Filtering a list of 100,000 objects by an expression. It may take three times as long as the same
// comparison written in C++.
#include "Library/expressions/DVEvaluator.h"

#include <benchmark/benchmark.h>

#include <random>

namespace {

struct TArticle {
    int ID;
    QString Name;
    Currency Price;
    double Quantity;
    QDate Expires;
};

const std::vector<std::unique_ptr<TArticle>>& Articles()
{
    static const auto List = [] {
        std::mt19937 Random(1);
        std::vector<std::unique_ptr<TArticle>> Result;
        for (int ID = 0; ID < 100'000; ++ID) {
            const QString Name = QString(QChar(static_cast<char16_t>(u'А' + Random() % 32))) + "спирин " +
                                 QString::number(Random() % 1000);
            Result.push_back(std::make_unique<TArticle>(
                TArticle{ID, Name, Currency::FromUnits(Random() % 1'000'000), Random() % 1000 / 10.0,
                         QDate(2024, 1, 1).addDays(Random() % 1000)}));
        }
        return Result;
    }();
    return List;
}

template <typename T>
void Filter(benchmark::State& State, T Passes)
{
    std::vector<int> Rows;
    for (auto _ : State) {
        Rows.clear();
        for (int Row = 0; const auto& Article : Articles()) {
            if (Passes(*Article))
                Rows.push_back(Row);
            ++Row;
        }
        benchmark::DoNotOptimize(Rows.data());
    }
    State.counters["rows"] = static_cast<double>(Rows.size());
}

void FilterByExpression(benchmark::State& State, const char* Text)
{
    using TReader = void (*)(const TArticle&, TValue&);
    static const QHash<QString, TReader> Columns{
        {"ID", [](const TArticle& Article, TValue& Value) { Value = Article.ID; }},
        {"NAME", [](const TArticle& Article, TValue& Value) { Value = TValue::Borrowed(Article.Name); }},
        {"PRICE", [](const TArticle& Article, TValue& Value) { Value = Article.Price; }},
        {"QUANTITY", [](const TArticle& Article, TValue& Value) { Value = Article.Quantity; }},
        {"EXPIRES", [](const TArticle& Article, TValue& Value) { Value = Article.Expires; }},
    };
    TDVEvaluator Evaluator;
    Evaluator.SetText(Text);
    std::vector<TReader> Readers;
    for (const QString& Name : Evaluator.Names())
        Readers.push_back(Columns[Name]);
    const TArticle* Current = nullptr;
    Evaluator.OnReadName = [&](int Name, TValue& Value) { Readers[Name](*Current, Value); };
    Filter(State, [&](const TArticle& Article) {
        Current = &Article;
        return Evaluator.Passes();
    });
}

void PriceByHand(benchmark::State& State)
{
    Filter(State, [](const TArticle& Article) { return Article.Price > Currency(50); });
}

void PriceByExpression(benchmark::State& State)
{
    FilterByExpression(State, "PRICE > 50");
}

void NameAndDateByHand(benchmark::State& State)
{
    const QString First = "М";
    const QDate Limit(2025, 1, 1);
    Filter(State, [&](const TArticle& Article) { return Article.Name < First && Article.Expires <= Limit; });
}

void NameAndDateByExpression(benchmark::State& State)
{
    FilterByExpression(State, "(NAME < 'М') AND (EXPIRES <= '01.01.2025')");
}

BENCHMARK(PriceByHand)->Unit(benchmark::kMicrosecond);
BENCHMARK(PriceByExpression)->Unit(benchmark::kMicrosecond);
BENCHMARK(NameAndDateByHand)->Unit(benchmark::kMicrosecond);
BENCHMARK(NameAndDateByExpression)->Unit(benchmark::kMicrosecond);

} // namespace
