// Finding an article among 50,000 with 300,000 lots, by what is typed or scanned. It may take one and a half
// times as long as the one statement that finds it by an index. The first page of a lookup may take twice as
// long as reading its rows, and no key in its search field may wait for the database.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridFilter.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/nomenclatures/article-windows/ArticleNomForm.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/shared-ui/choosing/DocumentLookupFrm.h"

#include <QElapsedTimer>
#include <QTest>

#include <benchmark/benchmark.h>

namespace {

constexpr int Articles = 50000;

TDM& Pharmacy()
{
    OpenPharmacy(EPharmacy::Large);
    return *DM;
}

const TDocumentLookup Lookup = {
    .Caption = "Стоки",
    .Key = "BenchArticles",
    .Sql = R"(
        SELECT A.ID, A.CYR_NAME NAME, A.BARCODE1
        FROM ARTICLE A
        WHERE A.IS_SALABLE = 'T'
        ORDER BY A.CYR_NAME)",
    .Columns = {{"ID", "Код", 8, FoundFirst(EWords::Numbers)},
                {"NAME", "Наименование", 40, FoundFirst(EWords::Names)},
                {"BARCODE1", "Баркод", 15, FoundFirst(EWords::Numbers)}},
};

// The ID of an article, another one each time.
int Next()
{
    static int Count = 0;
    return (Count += 4799) % Articles + 1;
}

QString BarcodeOf(int Article)
{
    return QString::number(38000000000 + Article);
}

void Bare(benchmark::State& State, const QString& Sql, auto Value)
{
    TTransaction& Transaction = Pharmacy().MainTransaction;
    for (auto _ : State)
        if (FirstValue(Transaction, Sql, {{"VALUE", Value(Next())}}).isNull())
            State.SkipWithError("not found");
}

void Typed(benchmark::State& State, auto Text)
{
    Pharmacy();
    for (auto _ : State)
        if (FindArticleIDByText(Text(Next())) < 0)
            State.SkipWithError("not found");
}

void BarcodeBare(benchmark::State& State)
{
    Bare(State, "SELECT ID FROM ARTICLE WHERE BARCODE1 = :VALUE OR BARCODE2 = :VALUE", BarcodeOf);
}
void BarcodeTyped(benchmark::State& State)
{
    Typed(State, BarcodeOf);
}

void CodeBare(benchmark::State& State)
{
    Bare(State, "SELECT ID FROM ARTICLE WHERE ID = :VALUE", [](int Article) { return 100000 + Article; });
}
void CodeTyped(benchmark::State& State)
{
    Typed(State, [](int Article) { return QString::number(100000 + Article); });
}

// Two letters that begin a name, other ones each time.
QString FirstLetters()
{
    static int Count = 0;
    const int Article = ++Count;
    return QString(QChar(u'а' + Article * 7 % 28)) + QChar(u'а' + Article * 11 % 26);
}

void FirstLettersBare(benchmark::State& State)
{
    TStatement Statement(Pharmacy().MainTransaction,
                         R"(
        SELECT A.ID, A.CYR_NAME, A.BARCODE1
        FROM ARTICLE A
        WHERE A.IS_SALABLE = 'T' AND UPPER(A.CYR_NAME) STARTING WITH :LETTERS
        ORDER BY A.CYR_NAME)");
    for (auto _ : State) {
        Statement.Bind("LETTERS", FirstLetters().toUpper());
        Statement.Execute();
        for (int Row = 0; Row < 30 && Statement.Fetch(); ++Row)
            benchmark::DoNotOptimize(Statement.Value(1));
    }
}
void FirstLettersInLookup(benchmark::State& State)
{
    Pharmacy();
    const auto Rows = CreateQuery(Lookup.Sql);
    Rows->Open();
    for (auto _ : State) {
        Rows->SetFilter({{.Fields = {"ID", "NAME", "BARCODE1"}, .Value = FirstLetters(), .First = {"NAME"}}});
        Rows->Fetch(30);
        for (int Row = 0; Row < 30 && Row < Rows->KnownRows(); ++Row)
            benchmark::DoNotOptimize(Rows->Value(Row, 1));
    }
}

void FirstPageBare(benchmark::State& State)
{
    TStatement Statement(Pharmacy().MainTransaction, Lookup.Sql);
    for (auto _ : State) {
        Statement.Execute();
        for (int Row = 0; Row < 50 && Statement.Fetch(); ++Row)
            benchmark::DoNotOptimize(Statement.Value(1));
    }
}
void FirstPageInLookup(benchmark::State& State)
{
    TDocumentLookupFrm Form(Lookup);
    for (auto _ : State) {
        Form.Records().Refresh();
        Form.Records().Fetch(50);
        benchmark::DoNotOptimize(Form.Records().Value(49, 1));
    }
}

// The rows of the window with all articles, with their producers, groups and shelves.
TQuery& RowsOf(TArticleNomForm& List)
{
    return static_cast<TQuery&>(*List.findChild<TGrid*>("dgrArticles")->DataSet());
}

void ListPageBare(benchmark::State& State)
{
    TTransaction& Transaction = Pharmacy().MainTransaction;
    TArticleNomForm List;
    TStatement Statement(Transaction, RowsOf(List).Sql());
    for (auto _ : State) {
        Statement.Execute();
        for (int Row = 0; Row < 50 && Statement.Fetch(); ++Row)
            benchmark::DoNotOptimize(Statement.Value(1));
    }
}
void ListPageInWindow(benchmark::State& State)
{
    Pharmacy();
    TArticleNomForm List;
    TQuery& Articles = RowsOf(List);
    for (auto _ : State) {
        Articles.Refresh();
        Articles.Fetch(50);
        benchmark::DoNotOptimize(Articles.Value(49, 1));
    }
}

void LoadArticle(benchmark::State& State)
{
    Pharmacy();
    TArticle Article;
    for (auto _ : State)
        Article.Load(100000 + Next());
}

// Types half a word that can stand anywhere in a name. All names are searched while the next letters come.
// The counter tells for how long the slowest key blocked the window.
void KeyWhileSearching(benchmark::State& State)
{
    Pharmacy();
    TDocumentLookupFrm Form(Lookup);
    Form.show();
    auto* Edit = Form.findChild<QWidget*>("edSearch");
    qint64 Longest = 0;
    for (auto _ : State) {
        for (const QChar Letter : QString("зорвекс")) {
            QElapsedTimer Clock;
            Clock.start();
            QTest::sendKeyEvent(QTest::Click, Edit, Qt::Key_unknown, QString(Letter), Qt::NoModifier);
            QCoreApplication::processEvents();
            Longest = std::max(Longest, Clock.nsecsElapsed());
            const qint64 Typing = TGridFilter::Rest + 20;
            for (QElapsedTimer Pause = Clock; Pause.elapsed() < Typing;) {
                QElapsedTimer Step;
                Step.start();
                QCoreApplication::processEvents();
                Longest = std::max(Longest, Step.nsecsElapsed());
            }
        }
        QTest::keyClick(Edit, Qt::Key_A, Qt::ControlModifier);
        QTest::keyClick(Edit, Qt::Key_Backspace);
    }
    State.counters["longest_ms"] = static_cast<double>(Longest) / 1e6;
}

BENCHMARK(BarcodeBare)->Unit(benchmark::kMicrosecond);
BENCHMARK(BarcodeTyped)->Unit(benchmark::kMicrosecond);
BENCHMARK(CodeBare)->Unit(benchmark::kMicrosecond);
BENCHMARK(CodeTyped)->Unit(benchmark::kMicrosecond);
BENCHMARK(FirstLettersBare)->Unit(benchmark::kMicrosecond);
BENCHMARK(FirstLettersInLookup)->Unit(benchmark::kMicrosecond);
BENCHMARK(FirstPageBare)->Unit(benchmark::kMicrosecond);
BENCHMARK(FirstPageInLookup)->Unit(benchmark::kMicrosecond);
BENCHMARK(ListPageBare)->Unit(benchmark::kMicrosecond);
BENCHMARK(ListPageInWindow)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadArticle)->Unit(benchmark::kMicrosecond);
BENCHMARK(KeyWhileSearching)->Unit(benchmark::kMillisecond)->Iterations(2);

} // namespace
