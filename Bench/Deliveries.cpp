// Receiving goods in the large pharmacy. The 500th typed line may cost what the first did; storing 500 lines
// may take twice the bare statements.

#include "Bench/LargePharmacy.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/editor/DeliveryEditDlg.h"
#include "Src/settings/AppOptions.h"
#include "Tests/Support/Keys.h"

#include <QApplication>
#include <QTest>

#include <benchmark/benchmark.h>

namespace {

constexpr int LinesOfLargeDelivery = 500;

void FillDelivery(TDelivery& Delivery, int Lines)
{
    OpenPharmacy(EPharmacy::Large);
    Delivery.Clear();
    Delivery.SetSUPPLIER_ID(3);
    Delivery.SetIS_TAXED(true);
    static int Batch = 0;
    const auto Articles = OpenQuery("SELECT FIRST (:LINES) ID FROM ARTICLE WHERE ID > 0", {{"LINES", Lines}});
    TArticle Article;
    for (int At = 0; At < Lines; ++At) {
        Article.Load(Articles->Value(At % Articles->RowCount(), "ID").toInt());
        TDeliveryItem& Line = Delivery.AddItem(Article, Article.AtomicMeasureFactor());
        Line.PARCEL_NO = QString("B%1").arg(++Batch);
        Line.BUY_PRICE = 12;
        Line.SALE_PRICE = 15;
    }
}

// From the article's number to the line in the grid, painted, behind so many others.
void TypeLine(benchmark::State& State)
{
    TDelivery Delivery;
    FillDelivery(Delivery, int(State.range(0)));
    AppOptions->AdvancedOptions()->SetDoNotShowDeliveryNoMedicMaxPrice(true);
    TDeliveryEditDlgForm Editor(Delivery);
    Editor.show();
    if (!QTest::qWaitForWindowActive(&Editor))
        return State.SkipWithError("no window");
    for (auto _ : State) {
        for (const char* Text : {"5", "2/5", "3"}) {
            TypeText(Editor.focusWidget(), Text);
            QTest::keyClick(Editor.focusWidget(), Qt::Key_Return);
        }
        QTest::keyClick(Editor.focusWidget(), Qt::Key_F5);
        QApplication::processEvents();
    }
    if (Editor.findChild<TGrid*>()->DataSet()->RowCount() != State.range(0) + State.iterations())
        State.SkipWithError("lines were refused");
}
// With twenty lines the grid is as full to paint as with more.
BENCHMARK(TypeLine)
    ->Arg(0)
    ->Arg(20)
    ->Arg(LinesOfLargeDelivery)
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond);

void StoreBare(const TDelivery& Delivery)
{
    ChangeDatabase({lkStock, lkArticles}, [&] {
        const int ID = NextID("DELIVERY_ID");
        ExecSQL(
            R"(INSERT INTO DELIVERY (ID, DOCUMENT_NO, DEL_TYPE_ID, DEL_DATE, SUPPLIER_ID)
                   VALUES (:ID, :ID, 3, CURRENT_TIMESTAMP, 3))",
            {{"ID", ID}});
        for (const TDeliveryItem& Line : Delivery.Items) {
            const int ParcelID = NextID("PARCEL_ID");
            ExecSQL("INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO) VALUES (:ID, :ARTICLE, :NO)",
                    {{"ID", ParcelID}, {"ARTICLE", Line.ARTICLE_ID}, {"NO", Line.PARCEL_NO}});
            ExecSQL(
                R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, QUANTITY, QUANTITY_LEFT, BUY_PRICE, SALE_PRICE)
                       VALUES (NEXT VALUE FOR DELIVERY_ITEM_ID, :ID, :PARCEL, :N, :N, 12, 15))",
                {{"ID", ID}, {"PARCEL", ParcelID}, {"N", Line.QUANTITY}});
            ExecSQL("UPDATE ARTICLE SET LAST_DELIVERY_ITEM_SALE_PRICE = 15 WHERE ID = :ID",
                    {{"ID", Line.ARTICLE_ID}});
        }
    });
}

void StoreLines(benchmark::State& State, bool Bare)
{
    for (auto _ : State) {
        State.PauseTiming();
        TDelivery Delivery;
        FillDelivery(Delivery, LinesOfLargeDelivery);
        State.ResumeTiming();
        if (Bare)
            StoreBare(Delivery);
        else
            Delivery.Save();
    }
}
BENCHMARK_CAPTURE(StoreLines, Bare, true)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(StoreLines, Delivery, false)->Iterations(3)->Unit(benchmark::kMillisecond);

} // namespace
