// Replacing the distributor's catalogue of 20,000 goods. It may take twice as long as the bare inserts of the
// same values with their commit.

#include "Src/nomenclatures/distributor/Catalogue.h"
#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"

#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

constexpr int GoodsCount = 20000;

void Bare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Sample);
    for (auto _ : State)
        ChangeDatabase({}, [] {
            ExecSQL("DELETE FROM ARTICLE_ORVEL");
            ExecSQL("DELETE FROM ACTION_ARTICLE_ORVEL");
            ExecSQL("DELETE FROM ACTION_ARTICLE_ORVEL2");
            TStatement Goods(DM->MainTransaction, R"(
                INSERT INTO ARTICLE_ORVEL (ID, PRODUCER_ID, NAME, IS_DRUG, DISCOUNT, PRICE, PRICE_NODISCOUNT,
                                           BASE_PRICE, ZEMMY_TYPE)
                VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?))");
            TStatement First(
                DM->MainTransaction,
                "INSERT INTO ACTION_ARTICLE_ORVEL (ID, QUANTITY1, NZOK_QUANTITY1) VALUES (?, ?, ?)");
            TStatement Last(DM->MainTransaction, "INSERT INTO ACTION_ARTICLE_ORVEL2 (ID) VALUES (?)");
            const Currency Price(10);
            const auto Add = [](TStatement& Insert, const QVariantList& Values) {
                for (int At = 0; At < int(Values.size()); ++At)
                    Insert.Bind(At, Values[At]);
                Insert.Execute();
            };
            for (int ID = 1; ID <= GoodsCount; ++ID) {
                Add(Goods, {ID, 7, "Стока", "F", 3.5, Price, Price, Price, 0});
                Add(First, {ID, 5, 5});
                Add(Last, {ID});
            }
        });
}

void Replace(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Sample);
    const QTemporaryDir Folder;
    QString Goods, Promotions;
    for (int At = 1; At <= GoodsCount; ++At) {
        Goods += QString("<ROW><ArticleID>%1</ArticleID><ProducerID>7</ProducerID><CyrName>Стока</CyrName>"
                         "<DiscountPercent>3.5</DiscountPercent><SalePrice>10</SalePrice>"
                         "<SalePriceNoDisc>10</SalePriceNoDisc><BasePrice>10</BasePrice></ROW>\r\n")
                     .arg(At);
        Promotions += QString("<ROW><ArticleID>%1</ArticleID><Quantity>5</Quantity></ROW>\r\n").arg(At);
    }
    for (const QString& Name : CatalogueFileNames())
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) {
            WriteAll(File, ToWin1251(Name == "VERMAKCust.XML"    ? Goods
                                     : Name == "VERMAKASale.XML" ? Promotions
                                                                 : QString()));
        });
    for (auto _ : State)
        ReplaceDistributorCatalogue(ReadCatalogueFiles(Folder.path()));
}

} // namespace

BENCHMARK(Bare)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(Replace)->Unit(benchmark::kMillisecond)->Iterations(5);
