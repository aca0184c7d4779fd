// A form for controlled drugs, without its window. A scan with its quantity may take three times as long as
// the bare statements that find the drug and read it with its lots. Saving may take one and a half times its
// statements with one commit.

#include "Bench/LargePharmacy.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/special-sales/drugs/DrugSale.h"

#include <QElapsedTimer>

#include <benchmark/benchmark.h>

namespace {

QString GreenBarcode()
{
    OpenPharmacy(EPharmacy::Large);
    N18Mode = false; // there is no fiscal device
    return GetQueryValue(R"(SELECT FIRST 1 A.BARCODE1
                            FROM ARTICLE A
                            JOIN ARTICLE_STOCK S ON S.ID = A.ID
                            WHERE A.DRUG_TYPE_ID = 1
                            ORDER BY S.FREE_LEFT DESC)")
        .toString();
}

void ReadBare(TDrugSale&, const QString& Code)
{
    const int ID = GetQueryValue("SELECT ID FROM ARTICLE WHERE BARCODE1 = :CODE", {{"CODE", Code}}).toInt();
    OpenQuery(QString(SelectArticles) + " WHERE A.ID = :ID", {{"ID", ID}});
    LoadArticleMeasures(ID);
    LoadLots({.ArticleID = ID});
}

void FillLine(TDrugSale& Sale, const QString& Code)
{
    Sale.Item(0).SetArticle(FindOpiateByCode(Code, GreenForm));
    Sale.Item(0).ChangeQuantity(1);
}

void ScanDrug(benchmark::State& State, void (*Scan)(TDrugSale& Sale, const QString& Code))
{
    const QString Code = GreenBarcode();
    TDrugSale Sale;
    for (auto _ : State)
        Scan(Sale, Code);
}

void StoreBare(TDrugSale& Sale)
{
    ChangeDatabase({}, [&] {
        const TParams Key{{"ID", NextID("SALE_ID")}};
        const int Lot = Sale.Item(0).Parts().first()->DeliveryItemID;
        ExecSQL(
            R"(INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO, CUSTOMER_ID, USER_ID, PAYMENT_TYPE_ID)
               VALUES (:ID, 1, CURRENT_TIMESTAMP, :NO, 2, 11, 1))",
            Key + TParams{{"NO", NextDocumentNo(stFreeSale)}});
        ExecSQL(R"(INSERT INTO DRUG_SALE (ID, DRUG_TYPE_ID, SALE_DOC_NO)
                   VALUES (:ID, 1, (SELECT MAX(SALE_DOC_NO) + 1 FROM DRUG_SALE)))",
                Key);
        Check(TakeQuantity(Lot, 1), "The lot is empty");
        ExecSQL(
            R"(INSERT INTO SALE_ITEM (ID, SALE_ID, ARTICLE_ID, DELIVERY_ITEM_ID, GIVEN_QUANTITY, UNIT_SALE_PRICE)
               VALUES (NEXT VALUE FOR SALE_ITEM_ID, :ID, :ARTICLE, :LOT, 1, 1))",
            Key + TParams{{"ARTICLE", Sale.Item(0).Article.ID()}, {"LOT", Lot}});
    });
}

void SaveForm(benchmark::State& State, void (*Store)(TDrugSale& Sale))
{
    const QString Code = GreenBarcode();
    for (auto _ : State) {
        TDrugSale Sale;
        Sale.Customer.Load(2);
        Sale.AssignNextSaleDocNo();
        FillLine(Sale, Code);
        QElapsedTimer Clock;
        Clock.start();
        Store(Sale);
        State.SetIterationTime(Clock.nsecsElapsed() / 1e9);
    }
}

} // namespace

BENCHMARK_CAPTURE(ScanDrug, Bare, ReadBare)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(ScanDrug, Line, FillLine)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(SaveForm, Bare, StoreBare)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(30);
BENCHMARK_CAPTURE(SaveForm, Sale, [](TDrugSale& Sale) { SaveSaleDocument(Sale); })
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
