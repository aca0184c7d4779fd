// Taking over 300,000 lines of past sales. It may take twice as long as the bare inserts.

#include "Bench/LargePharmacy.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/data-import/Sources.h"
#include "Tests/Folders.h"

#include <QFile>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

constexpr int Lines = 300'000, LinesPerSale = 3, Articles = 100;

void EmptyPharmacy()
{
    OpenPharmacy(EPharmacy::Sample);
    ChangeDatabase({}, [] {
        ExecStoredProc("SP_CLEANUP_DB");
        ExecSQL("DELETE FROM SUPPLIER WHERE ID > 0");
    });
}

void Bare(benchmark::State& State)
{
    for (auto _ : State) {
        State.PauseTiming();
        EmptyPharmacy();
        State.ResumeTiming();
        ChangeDatabase({}, [] {
            TImported Imported;
            TOpeningDeliveries Lots(Imported, dkFreeSale, ImportingUser, QDateTime::currentDateTime(), {});
            const int LotID = Lots.Add({.ArticleID = 1, .Quantity = 0}, 0);
            TInserter Sales("SALE", {"ID", "SALE_DATE", "SALE_TYPE_ID=1", "CUSTOMER_ID=1", "USER_ID=2",
                                     "DOCUMENT_NO", "PAYMENT_DATE", "IS_TICKET_PRINTED='F'", "IS_TAXED='T'",
                                     "DISCOUNT=0", "DISCOUNT_METHOD=1", "PAYMENT_TYPE_ID=1"});
            TInserter Items("SALE_ITEM", {"ID", "SALE_ID", "DELIVERY_ITEM_ID", "ARTICLE_ID=1", "MEASURE_ID=1",
                                          "GIVEN_QUANTITY=1", "UNIT_SALE_PRICE=2.5", "VAT=20", "DISCOUNT=0",
                                          "IS_STORNED='F'"});
            const QDateTime Day(QDate(2025, 5, 1), QTime(9, 0));
            for (int At = 0; At < Lines; ++At) {
                const int SaleID = At / LinesPerSale + 1;
                if (At % LinesPerSale == 0)
                    Sales.Add({SaleID, Day, SaleID, Day.date()});
                Items.Add({At + 1, SaleID, LotID});
            }
        });
    }
}

void Import(benchmark::State& State)
{
    const QTemporaryDir Folder;
    QFile File(Folder.filePath("Sell_Free.txt"));
    if (!File.open(QIODevice::WriteOnly))
        return State.SkipWithError("no file");
    File.write("x\r\n");
    for (int At = 0; At < Lines; ++At)
        File.write(QString("20250501\t\t09:01\t\t1\t6,50\t\t\t%1\t0\t%2\r\n")
                       .arg(At % Articles + 1)
                       .arg(At / LinesPerSale + 1)
                       .toLatin1());
    File.close();
    for (auto _ : State) {
        State.PauseTiming();
        EmptyPharmacy();
        State.ResumeTiming();
        ChangeDatabase({}, [&] {
            TImported Imported;
            for (int Article = 1; Article <= Articles; ++Article)
                Imported.Goods.insert(Article, {.Measures = {{Article, 1, 1, true}}});
            const TImportedFile Sales = std::move(SalesFiles(Imported)[1]);
            TTabbedLines Rows(File.fileName());
            TakeRows(Rows, Sales.Rows).Refuse();
            Sales.After();
        });
    }
}

} // namespace

BENCHMARK(Bare)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(Import)->Unit(benchmark::kMillisecond)->Iterations(1);
