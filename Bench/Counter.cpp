// What the cashier waits for. A scan may take three times as long as the bare statements that find the
// article and read it with its lots. The hundredth line may take no longer than the first, and all add-ons
// together may add a twentieth. Saving ten lines may take one and a half times their statements with one
// commit, and the day's list twice its query. In the large pharmacy, no step from the beginning of a sale to
// its receipt, and no new prescription, may take more than one and a half times as long as in the sample.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/add-ons/AddOns.h"
#include "Src/add-ons/RobotAddOn.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/N18Mode.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleAddOn.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/entry/EntryRow.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/sale/list/SalesForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Peers/desk/CashDesk.h"

#include <QElapsedTimer>
#include <QLabel>
#include <QTemporaryDir>
#include <QTest>

#include <benchmark/benchmark.h>

namespace {

constexpr int Scans = 10; // in each round

// Barcodes of articles that are in stock and bring up no message.
QStringList Barcodes(int Count, EPharmacy Pharmacy)
{
    OpenPharmacy(Pharmacy);
    N18Mode = false; // there is no fiscal device
    return FillStringsFromQuery(R"(SELECT FIRST (:HOW_MANY) A.BARCODE1
                                   FROM ARTICLE_STOCK S
                                   JOIN ARTICLE A ON A.ID = S.ID
                                   WHERE S.ID > :ABOVE AND S.FREE_LEFT >= 30 AND A.BARCODE1 IS NOT NULL
                                     AND A.WITH_PRESCRIPTION_ONLY IS DISTINCT FROM 'T')",
                                "BARCODE1",
                                {{"HOW_MANY", Count}, {"ABOVE", Pharmacy == EPharmacy::Large ? 100000 : 0}});
}

// Reads what every priced line needs: the article with its measures, promotions and group, and its lots.
void ScanBare(QLineEdit&, const QString& Code)
{
    const int ID = GetQueryValue("SELECT ID FROM ARTICLE WHERE BARCODE1 = :CODE", {{"CODE", Code}}).toInt();
    const auto Article = OpenQuery(QString(SelectArticles) + " WHERE A.ID = :ID", {{"ID", ID}});
    LoadArticleMeasures(ID);
    TArticlePromotions().Load(ID);
    TArticleRepeatablePromotions().Load(ID);
    GetQueryValue("SELECT DEFAULT_DISCOUNT FROM ARTICLE_GROUP WHERE ID = :ID",
                  {{"ID", Article->Field("GROUP_ID").Value()}});
    LoadLots({.ArticleID = ID});
}

void ScanIntoWindow(QLineEdit& Field, const QString& Code)
{
    Field.insert(Code);
    QTest::keyClick(&Field, Qt::Key_Return);
}

QLineEdit& AwaitEntryField(TForm& Editor)
{
    auto* Field = Editor.findChild<QLineEdit*>("edArticle");
    Editor.activateWindow();
    if (!Field || !QTest::qWaitForWindowActive(&Editor)) {
        QString Texts;
        for (const QLabel* Label : Editor.findChildren<QLabel*>())
            Texts += ' ' + Label->text();
        throw EAssertion("Another window than the sale's has come up:" + Texts);
    }
    return *Field;
}

// Both ways run in a window that has just been painted, so that neither has warmer caches. The range is the
// number of lines that the sale has already.
void ScanTen(benchmark::State& State, void (*Scan)(QLineEdit& Field, const QString& Code),
             EPharmacy Pharmacy = EPharmacy::Large)
{
    const QStringList Codes = Barcodes(State.range() + Scans, Pharmacy);
    const QScopedValueRollback<decltype(TForm::BeforeModal)> Cashier(TForm::BeforeModal, [&](TForm& Editor) {
        QLineEdit& Field = AwaitEntryField(Editor);
        for (const QString& Code : Codes.first(State.range()))
            ScanIntoWindow(Field, Code);
        QCoreApplication::processEvents();
        QElapsedTimer Clock;
        Clock.start();
        for (const QString& Code : Codes.last(Scans))
            Scan(Field, Code);
        State.SetIterationTime(Clock.nsecsElapsed() / 1e9);
        return true;
    });
    for (auto _ : State) {
        TSaleEditDlgForm Editor;
        Editor.Execute();
        if (Scan == ScanIntoWindow && Editor.Sale().Items.Count() != Codes.size())
            State.SkipWithError("a scan did not become a line");
    }
}

// Scans in a pharmacy that belongs to a chain and works
// with every partner. The customer has no card of theirs.
void ScanBesideAddOns(benchmark::State& State, bool AreOn)
{
    OpenPharmacy(EPharmacy::Sample);
    const auto Restore = qScopeGuard([] { GeneralOptions->Load(); });
    GeneralOptions->WorkingMode.SetUseVirelan(true);
    GeneralOptions->SetLoyaltyProgramIsActive(true);
    GeneralOptions->SetHasPfizerContractNew(true);
    GeneralOptions->SetHasMerzContractNew(true);
    GeneralOptions->SetGollmannLinkActive(true);
    const QScopedValueRollback<decltype(SaleAddOns)> Joined(SaleAddOns);
    if (AreOn)
        ConnectAddOns();
    ScanTen(State, ScanIntoWindow, EPharmacy::Sample);
}

void StoreBare(TSale& Sale)
{
    ChangeDatabase({}, [&] {
        const int ID = NextID("SALE_ID");
        ExecSQL(
            R"(INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO, CUSTOMER_ID, USER_ID, PAYMENT_TYPE_ID)
               VALUES (:ID, 1, CURRENT_TIMESTAMP, :NO, 1, 11, 1))",
            {{"ID", ID}, {"NO", NextDocumentNo(stFreeSale)}});
        ExecSQL("INSERT INTO PRESCRIPTION_SALE (ID) VALUES (:ID)", {{"ID", ID}});
        for (const TSaleItem& Line : Sale.Items) {
            const int Lot = Line.DeliverySales[0].DeliveryItemID;
            Check(TakeQuantity(Lot, 1), "The lot is empty");
            ExecSQL(
                R"(INSERT INTO SALE_ITEM (ID, SALE_ID, ARTICLE_ID, DELIVERY_ITEM_ID, GIVEN_QUANTITY, UNIT_SALE_PRICE)
                   VALUES (NEXT VALUE FOR SALE_ITEM_ID, :ID, :ARTICLE, :LOT, 1, 1))",
                {{"ID", ID}, {"ARTICLE", Line.Article.ID()}, {"LOT", Lot}});
        }
    });
}

void SaveTenLines(benchmark::State& State, void (*Store)(TSale& Sale), EPharmacy Pharmacy = EPharmacy::Large)
{
    const QStringList Codes = Barcodes(Scans * State.max_iterations, Pharmacy);
    qsizetype Next = 0;
    for (auto _ : State) {
        TSale Sale;
        Sale.Customer.Load(DefaultCustomerID);
        for (int Line = 0; Line < Scans; ++Line) {
            Sale.EditItem().SetArticle(FindArticleIDByBarcode(Codes[Next++ % Codes.size()]));
            Sale.EditItem().SetQuantity(1);
            Sale.EditItem().DistributeQuantity();
            Sale.AddEditItemToItems();
        }
        QElapsedTimer Clock;
        Clock.start();
        Store(Sale);
        State.SetIterationTime(Clock.nsecsElapsed() / 1e9);
    }
}

// The times of the steps in many sales. A step begins where the one before has ended.
class TStepTimes {
public:
    void Start() { FClock.start(); }
    void Ended(const char* Step)
    {
        FTimes[Step].push_back(FClock.nsecsElapsed() / 1e6);
        FClock.start();
    }

    void TellMedians(benchmark::State& State)
    {
        for (auto& [Step, Times] : FTimes) {
            std::ranges::sort(Times);
            State.counters[Step + "_ms"] = Times[Times.size() / 2];
        }
    }

private:
    QElapsedTimer FClock;
    std::map<std::string, std::vector<double>> FTimes;
};

class TStopwatchAddOn : public TSaleAddOn {
public:
    explicit TStopwatchAddOn(TStepTimes& Times) : FTimes(Times) {}

    bool BeforeSave() override { return Ended("3_checks"); }
    bool AfterSave() override { return Ended("4_save"); }
    bool AfterReceipt() override { return Ended("5_receipt"); }

private:
    bool Ended(const char* Step)
    {
        FTimes.Ended(Step);
        return true;
    }

    TStepTimes& FTimes;
};

// Makes a sale under Ordinance N-18, with a cash register whose wire takes no time and so hides nothing.
// Opening the sale checks the device and draws the unique number. The receipt ends when its number is stored.
void WholeSale(benchmark::State& State, EPharmacy Pharmacy, bool WithRobot = false)
{
    constexpr int Lines = 3;
    const QStringList Codes = Barcodes(Lines * State.max_iterations, Pharmacy);
    ChangeDatabase({lkStock}, [&] { // otherwise the sample's stock would run out
        for (const QString& Code : Codes)
            ExecSQL(R"(UPDATE DELIVERY_ITEM
                       SET QUANTITY = QUANTITY + 1000, QUANTITY_LEFT = QUANTITY_LEFT + 1000
                       WHERE ARTICLEID = (SELECT ID FROM ARTICLE WHERE BARCODE1 = :CODE) AND QUANTITY_LEFT > 0)",
                    {{"CODE", Code}});
    });
    ClearOldVersions({"DELIVERY_ITEM", "ARTICLE_STOCK", "ARTICLE_NZOK"});
    const QScopedValueRollback UnderN18(N18Mode, true);
    const QTemporaryDir RecoveryFolder;
    AppOptions->SetBackupDir(RecoveryFolder.path());
    GeneralOptions->SetEnableGDPRDataCheck(false);
    const TCashDesk Desk;

    TStepTimes Times;
    const QScopedValueRollback<decltype(SaleAddOns)> Timed(
        SaleAddOns, {[&](TSaleHost&) { return std::make_unique<TStopwatchAddOn>(Times); }});
    if (WithRobot) {
        GeneralOptions->SetGollmannLinkActive(true);
        GeneralOptions->SetGollmannLinkShelfs("99999"); // no pack is on this shelf
        SaleAddOns.insert(SaleAddOns.begin(), MakeRobotAddOn);
    }
    qsizetype Next = 0;
    const QScopedValueRollback<decltype(TForm::BeforeModal)> Cashier(TForm::BeforeModal, [&](TForm& Editor) {
        QLineEdit& Field = AwaitEntryField(Editor);
        Times.Ended("1_opening");
        for (int Line = 0; Line < Lines; ++Line) {
            ScanIntoWindow(Field, Codes[Next++ % Codes.size()]);
            Times.Ended("2_scan");
        }
        QTest::keyClick(&Field, Qt::Key_F3);
        return true;
    });
    for (auto _ : State) {
        Times.Start();
        EnterDirectSales([&] { Times.Ended("6_closing"); });
    }
    if (std::ssize(Desk.Receipts()) != State.iterations())
        State.SkipWithError("a sale got no receipt");
    Times.TellMedians(State);
}

// Opens a new prescription of the fund, until it can take the first key.
void NewBlank(benchmark::State& State, EPharmacy Pharmacy)
{
    OpenPharmacy(Pharmacy);
    N18Mode = false; // there is no fiscal device
    GeneralOptions->SetEnableGDPRDataCheck(false);
    QElapsedTimer Clock;
    const QScopedValueRollback<decltype(TForm::BeforeModal)> Cashier(TForm::BeforeModal, [&](TForm& Editor) {
        Editor.activateWindow();
        Check(QTest::qWaitForWindowActive(&Editor), "The prescription doesn't come up");
        State.SetIterationTime(Clock.nsecsElapsed() / 1e9);
        return true;
    });
    for (auto _ : State) {
        Clock.start();
        OpenNZOKSaleEditor();
    }
}

void DayQuery(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    const TSalesForm List;
    const auto& Shown = *static_cast<TQuery*>(List.findChild<TGrid*>("dgrSales")->DataSet());
    TParams Params;
    for (const char* Name : {"START_DATE", "END_DATE", "SALE_TYPE"})
        Params.append({Name, Shown.Param(Name)});
    for (auto _ : State)
        State.counters["rows"] = OpenQuery(Shown.Sql(), Params)->RowCount();
}

void DayList(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    GeneralOptions->SetEnableGDPRDataCheck(false);
    IsFutureSalesWarningOn.Write(false);
    for (auto _ : State) {
        QElapsedTimer Clock;
        Clock.start();
        TSalesForm List;
        List.findChild<TGrid*>("dgrSales")->DataSet()->RowCount(); // its footer needs the number of rows
        List.show();
        QCoreApplication::processEvents();
        State.SetIterationTime(Clock.nsecsElapsed() / 1e9); // closing doesn't count
    }
}

// Reads the list again, as after every sale.
void DayListAgain(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    GeneralOptions->SetEnableGDPRDataCheck(false);
    IsFutureSalesWarningOn.Write(false);
    TSalesForm List;
    List.show();
    for (auto _ : State) {
        List.LoadSales(true);
        List.findChild<TGrid*>("dgrSales")->DataSet()->RowCount();
        QCoreApplication::processEvents();
    }
}

} // namespace

BENCHMARK_CAPTURE(ScanTen, Bare, ScanBare)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(ScanTen, Window, ScanIntoWindow)
    ->Arg(1)
    ->Arg(100)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(SaveTenLines, Bare, StoreBare)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(SaveTenLines, Sale, [](TSale& Sale) { Sale.Save(); })
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(WholeSale, Large, EPharmacy::Large)->Unit(benchmark::kMillisecond)->Iterations(31);
BENCHMARK_CAPTURE(WholeSale, WithRobot, EPharmacy::Large, true)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(31);
BENCHMARK_CAPTURE(NewBlank, Large, EPharmacy::Large)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(DayQuery)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(DayList)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(DayListAgain)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(ScanTen, InTheSample, ScanIntoWindow, EPharmacy::Sample)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(ScanBesideAddOns, Off, false)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(ScanBesideAddOns, On, true)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(
    SaveTenLines, InTheSample, [](TSale& Sale) { Sale.Save(); }, EPharmacy::Sample)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(30);
BENCHMARK_CAPTURE(WholeSale, InTheSample, EPharmacy::Sample)->Unit(benchmark::kMillisecond)->Iterations(31);
BENCHMARK_CAPTURE(NewBlank, InTheSample, EPharmacy::Sample)->Unit(benchmark::kMillisecond)->UseManualTime();
