// The drug agency's report, in a pharmacy with 50,000 articles that the agency knows. Counting what a week
// still has to report may take three times as long as counting the week's movements. Storing the answers to a
// package may take one and a half times the bare statements, and taking over the list of medicines twice as
// long as these.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/partners/agency/ProductList.h"

#include <benchmark/benchmark.h>

namespace {

// The large pharmacy, with all of its articles in the agency's list, and its last whole week.
struct TLinkedPharmacy {
    TLinkedPharmacy()
    {
        OpenPharmacy(EPharmacy::Large);
        if (GetQueryValue("SELECT COUNT(*) FROM SESPA_CODE").toInt() < 1000)
            ChangeDatabase({}, [] {
                ExecSQL(R"(INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID)
                           SELECT ID, 'D' || ID FROM ARTICLE A
                           WHERE NOT EXISTS (SELECT 1 FROM SESPA_CODE WHERE ARTICLE_ID = A.ID))");
            });
        Week.Last = GetQueryValue("SELECT MAX(SALE_DATE) FROM SALE").toDate().addDays(-1);
        Week.First = Week.Last.addDays(-6);
    }

    TSespaPeriod Week;
};

void BareCount(benchmark::State& State)
{
    const TLinkedPharmacy Pharmacy;
    for (auto _ : State)
        benchmark::DoNotOptimize(
            GetQueryValue("SELECT COUNT(*) FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE AND MOVED_AT < :UNTIL",
                          {{"SINCE", Pharmacy.Week.First}, {"UNTIL", Pharmacy.Week.Last.addDays(1)}}));
}
BENCHMARK(BareCount)->Name("Agency/bare_count_of_a_week")->Unit(benchmark::kMillisecond);

void CountWeek(benchmark::State& State)
{
    const TLinkedPharmacy Pharmacy;
    for (auto _ : State)
        State.counters["transactions"] = CountSespaTransactions(Pharmacy.Week);
}
BENCHMARK(CountWeek)->Name("Agency/count_a_week")->Unit(benchmark::kMillisecond);

// A package of a hundred lines, and the agency's answer to it.
struct TPackage {
    TPackage()
    {
        ChangeDatabase({}, [this] {
            ExecSQL("DELETE FROM SESPA_TRANSACTION");
            for (int Line = 1; Line <= 100; ++Line) {
                ExecSQL(R"(INSERT INTO SESPA_TRANSACTION (
                               ID, LOCAL_TABLE_INDEX, LOCAL_DOCUMENT_ITEM_ID, ARTICLE_ID, QUANTITY, ATOMIC_FACTOR)
                           VALUES (NEXT VALUE FOR SESPA_TRANSACTION_ID, 2, :LINE, 1, -1, 1))",
                        {{"LINE", 100000 + Line}});
                TIALTransaction Told;
                Told.Source = 2;
                Told.LineID = 100000 + Line;
                Told.Moved = -1;
                Sent << Told;
                Answers << TIALBriefTransactionInfo{Told.ActorTrnNo(), QString::number(70000000 + Line)};
            }
        });
    }

    const TLinkedPharmacy Pharmacy;
    QList<TIALTransaction> Sent;
    QList<TIALBriefTransactionInfo> Answers;
};

void BareAnswers(benchmark::State& State)
{
    const TPackage Package;
    for (auto _ : State) {
        TTransaction Own(DM->MainDatabase);
        TStatement Update(
            Own, R"(UPDATE SESPA_TRANSACTION SET SESPA_TRANSACTION_ID = :TRANSACTION, QUANTITY = :HELD
                    WHERE LOCAL_TABLE_INDEX = 2 AND LOCAL_DOCUMENT_ITEM_ID = :LINE)");
        for (int Line = 0; Line < Package.Sent.size(); ++Line) {
            Update.Bind("TRANSACTION", Package.Answers[Line].TransactionID);
            Update.Bind("HELD", -1);
            Update.Bind("LINE", Package.Sent[Line].LineID);
            Update.Execute();
        }
        Own.Commit();
    }
}
BENCHMARK(BareAnswers)->Name("Agency/bare_100_answers")->Unit(benchmark::kMillisecond);

void StoreAnswers(benchmark::State& State)
{
    const TPackage Package;
    for (auto _ : State)
        StoreSespaAnswers(Package.Sent, Package.Answers);
}
BENCHMARK(StoreAnswers)->Name("Agency/store_100_answers")->Unit(benchmark::kMillisecond);

constexpr int ListedProducts = 10000;

// A list as the agency sends it, with all data of each product.
TXMLDocument NewProductList()
{
    TXMLDocument List("ial_articles");
    for (int Product = 1; Product <= ListedProducts; ++Product) {
        TXMLNode* Node = List.Root()->AddChild("ial_article");
        Node->SetAttribute("drug_id", "D" + QString::number(100000 + Product));
        for (const char* Name : {"nhif_code", "nscrlp_code", "atc_code", "inn", "drug_trade_name", "forma",
                                 "active_substance", "active_substance_measurement", "number_in_package",
                                 "producer", "bg_drug_trade_name", "bg_forma", "product_code"})
            Node->SetAttribute(Name, "Т" + QString::number(Product));
        for (const char* Name : {"valid_from", "valid_to", "pls_publish_date"})
            Node->SetAttribute(Name, "2026-03-05T00:00:00.000+02:00");
        Node->SetAttribute("merchant_final_price", "12.34");
        Node->SetAttribute("retailer_final_price", "15,60");
        Node->SetAttribute("is_active", "Y");
    }
    return List;
}

void BareProducts(benchmark::State& State)
{
    const TLinkedPharmacy Pharmacy;
    const TXMLDocument List = NewProductList();
    const QStringList Texts{"DRUG_ID",
                            "NHIF_CODE",
                            "NSCRLP_CODE",
                            "ATC_CODE",
                            "INN",
                            "DRUG_TRADE_NAME",
                            "FORMA",
                            "ACTIVE_SUBSTANCE",
                            "ACTIVE_SUBSTANCE_MEASUREMENT",
                            "NUMBER_IN_PACKAGE",
                            "PRODUCER_NAME",
                            "BG_DRUG_TRADE_NAME",
                            "BG_FORMA",
                            "PRODUCT_CODE"};
    const auto StoreAll = [&] {
        TTransaction Own(DM->MainDatabase);
        TStatement Store(Own, QString(R"(UPDATE OR INSERT INTO SESPA_PLS (
                                             ID, VALID_FROM, VALID_TO, PLS_PUBLISH_DATE, MERCHANT_FINAL_PRICE,
                                             RETAILER_FINAL_PRICE, IS_ACTIVE, %1)
                                         VALUES (:ID, :MOMENT, :MOMENT, :MOMENT, :PRICE, :PRICE, 'T', :%2)
                                         MATCHING (ID))")
                                  .arg(Texts.join(", "), Texts.join(", :")));
        const QDateTime Moment = QDateTime::currentDateTime();
        for (int Product = 1; Product <= ListedProducts; ++Product) {
            Store.Bind("ID", 1000000 + Product);
            Store.Bind("MOMENT", Moment);
            Store.Bind("PRICE", 12.34);
            for (const QString& Text : Texts)
                Store.Bind(Text, "B" + QString::number(Product));
            Store.Execute();
        }
        Own.Commit();
    };
    StoreAll();
    for (auto _ : State)
        StoreAll();
    ChangeDatabase({}, [] { ExecSQL("DELETE FROM SESPA_PLS WHERE ID > 1000000"); });
}
BENCHMARK(BareProducts)->Name("Agency/bare_10000_products")->Unit(benchmark::kMillisecond);

void StoreProducts(benchmark::State& State)
{
    const TLinkedPharmacy Pharmacy;
    const TXMLDocument List = NewProductList();
    StoreSespaPLS(*List.Root()); // the first list is loaded only once in a pharmacy's life
    for (auto _ : State)
        StoreSespaPLS(*List.Root());
}
BENCHMARK(StoreProducts)->Name("Agency/store_10000_products")->Unit(benchmark::kMillisecond);

} // namespace
