// Receiving goods in the large pharmacy. Typing the 500th line may take no longer than the first. Storing 500
// lines, and receiving a file with as many, may take twice as long as the bare statements.

#include "Bench/LargePharmacy.h"
#include "Platform/files/Files.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/central-data/CentralDelivery.h"
#include "Src/deliveries/editor/DeliveryEditDlg.h"
#include "Src/deliveries/supplier-files/ADelivery.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Tests/Support/Keys.h"

#include <QApplication>
#include <QTemporaryDir>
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
    // Takes other articles each time, since more lots would slow down the later benchmarks.
    constexpr int FirstArticle = 100'001, Articles = 50'000;
    static int Batch = 0;
    TArticle Article;
    for (int At = 0; At < Lines; ++At) {
        Article.Load(FirstArticle + Batch % Articles);
        TDeliveryItem& Line = Delivery.AddItem(Article, Article.AtomicMeasureFactor());
        Line.PARCEL_NO = QString("B%1").arg(++Batch);
        Line.BUY_PRICE = 12;
        Line.SALE_PRICE = 15;
    }
}

// Types a line behind so many others: from the article's number until the grid shows the line.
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
// Twenty lines fill the grid, so more don't take longer to paint.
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

// The bare work finds each article by the supplier's code, with its measure and last buy price.
void ReceiveFile(benchmark::State& State, bool Bare)
{
    const QTemporaryDir Folder;
    const TDeliveryFile File{Folder.filePath("1.S$$"), "1"};
    for (auto _ : State) {
        State.PauseTiming();
        TDelivery Known;
        FillDelivery(Known, LinesOfLargeDelivery);
        ChangeDatabase({lkArticles}, [&] {
            for (const TDeliveryItem& Line : Known.Items)
                LinkSupplierCode(3, Line.ARTICLE_ID, QString::number(Line.ARTICLE_ID));
        });
        WriteFile(File.Path, [&](QIODevice& Text) {
            for (const TDeliveryItem& Line : Known.Items) {
                WriteAll(Text, QString("%1S\tName\t1\t\t10\t10\t20350101\t%2\t\t15\r\n")
                                   .arg(Line.ARTICLE_ID)
                                   .arg(Line.PARCEL_NO)
                                   .toLatin1());
            }
        });
        State.ResumeTiming();
        if (Bare) {
            for (const TDeliveryItem& Line : Known.Items)
                GetQueryValue(R"(SELECT A.ID, A.CYR_NAME, A.VAT, A.SHELF_ID, M.FACTOR,
                                        (SELECT FIRST 1 BUY_PRICE FROM DELIVERY_ITEM WHERE ARTICLEID = A.ID ORDER BY ID + 0 DESC)
                                 FROM SUPPLIER_CODE C
                                 LEFT JOIN ARTICLE A ON A.ID = C.ARTICLE_ID
                                 LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
                                 WHERE C.SUPPLIER_ID = 3 AND C.SUPPLIER_CODE = :CODE)",
                              {{"CODE", QString::number(Line.ARTICLE_ID)}});
            StoreBare(Known);
        } else {
            TADelivery Delivery(File, 3);
            Delivery.Read();
            Delivery.MakeLots();
            Delivery.Store();
        }
    }
}
BENCHMARK_CAPTURE(ReceiveFile, Bare, true)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ReceiveFile, Delivery, false)->Iterations(3)->Unit(benchmark::kMillisecond);

// Receives a file from another pharmacy of the chain, where packs have other numbers of tablets. It may take
// one and a half times as long as a supplier's file.
void ReceiveCentralFile(benchmark::State& State)
{
    const QTemporaryDir Folder;
    const TCentralFile File = DescribeCentralFile("artqnt_S(1).aqf");
    for (auto _ : State) {
        State.PauseTiming();
        TDelivery Known;
        FillDelivery(Known, LinesOfLargeDelivery);
        const int SupplierID = GetCentralImportSupplierId();
        const int ItemID = NextID("IMPORT_DATA_ITEM_ID");
        ChangeDatabase({lkArticles}, [&] {
            ExecSQL("INSERT INTO IMPORT_DATA_ITEM (ID) VALUES (:ID)", {{"ID", ItemID}});
            for (const TDeliveryItem& Line : Known.Items)
                LinkSupplierCode(SupplierID, Line.ARTICLE_ID, QString::number(Line.ARTICLE_ID));
        });
        WriteFile(Folder.filePath(File.Name), [&](QIODevice& Text) {
            for (const TDeliveryItem& Line : Known.Items)
                WriteAll(Text, QString("<ARTICLE_ID>%1</ARTICLE_ID><ATOMIC_FACTOR>%2</ATOMIC_FACTOR>"
                                       "<ARTICLE_GROUP_ID>1</ARTICLE_GROUP_ID><PRODUCER_ID>1</PRODUCER_ID>"
                                       "<SHELF_ID>1</SHELF_ID><ARTICLE_CYR_NAME>Name</ARTICLE_CYR_NAME>"
                                       "<DELIVERY_ITEM_QUANTITY_LEFT>%3</DELIVERY_ITEM_QUANTITY_LEFT>"
                                       "<DELIVERY_ITEM_SUPPL_UNIT_PRICE>10</DELIVERY_ITEM_SUPPL_UNIT_PRICE>"
                                       "<DELIVERY_ITEM_BUY_PRICE>12</DELIVERY_ITEM_BUY_PRICE>"
                                       "<DELIVERY_ITEM_SALE_PRICE>15</DELIVERY_ITEM_SALE_PRICE>"
                                       "<PARCEL_NO>%4</PARCEL_NO>\r\n")
                                   .arg(Line.ARTICLE_ID)
                                   .arg(3 * Line.Factor())
                                   .arg(3 * Line.Factor() + 1)
                                   .arg(Line.PARCEL_NO)
                                   .toLatin1());
        });
        State.ResumeTiming();
        TCentralDelivery Delivery(ItemID, File, Folder.filePath(File.Name), SupplierID);
        Delivery.Read();
        Delivery.MakeLots();
        Delivery.Store();
    }
}
BENCHMARK(ReceiveCentralFile)->Iterations(3)->Unit(benchmark::kMillisecond);

} // namespace
