#include "Src/core/N18Mode.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/stock/Stock.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"
#include "Tests/Src/orders/NewOrder.h"
#include "Tests/Support/SettingsFolder.h"

#include <QTemporaryDir>

// Work that was interrupted, refused when it was finished, or put off must come back whole. It can then be
// finished, and until then it blocks no other work. Each kind of work enters four packs of the tablets.
namespace {

struct TPowerCut {};
using TWork = std::function<void(TForm& Window)>;

struct TKindOfWork {
    const char* Name;
    const char* Table;                                               // the table of its documents
    std::function<void(TAnswers& Answers, const TWork& Work)> Begin; // opens the window and does Work there
    std::function<void(TAnswers& Answers, const TWork& Work)> GoOn;  // does the same with work that waits
    std::function<void(TAnswers& Answers, TForm& Window, const TArticle& Tablets)> Enter;
    const char* Finish;                                               // the action that finishes the work
    std::function<void(TAnswers& Answers)> Behind = [](TAnswers&) {}; // answers the windows that follow
};

void OrderWith(const TWork& Work)
{
    TOrderForm Form;
    if (Form.OpenOrder())
        Work(Form);
}

const TKindOfWork Kinds[] = {
    {.Name = "receipt",
     .Table = "DELIVERY",
     .Begin =
         [](TAnswers& Answers, const TWork& Work) {
             Answers.Click("acConfirm");
             Answers.Do([](TForm& Head) {
                 Type(Head, {"sa", "Ф-1"});
                 RunAction(Head, "acOK");
             });
             Answers.Do(Work);
             ReceiveFreeSaleGoods();
         },
     .GoOn =
         [](TAnswers& Answers, const TWork& Work) {
             Answers.Click("Yes", "незавършена доставка");
             Answers.Do(Work);
             ReceiveFreeSaleGoods();
         },
     .Enter =
         [](TAnswers&, TForm& Window, const TArticle& Tablets) {
             Type(Window, {QString::number(Tablets.ID()), "4", "10"});
             Press(Window, Qt::Key_F5);
         },
     .Finish = "acFinish",
     .Behind = [](TAnswers& Answers) { Answers.Click("acOK"); }}, // the window with the totals
    {.Name = "write-off",
     .Table = "INV_COR",
     .Begin =
         [](TAnswers& Answers, const TWork& Work) {
             Answers.Click("acConfirm");
             Answers.Click("acOk");
             Answers.Do(Work);
             DiscardArticles();
         },
     .GoOn =
         [](TAnswers& Answers, const TWork& Work) {
             Answers.Click("Yes", "незавършено изписване");
             Answers.Do(Work);
             DiscardArticles();
         },
     .Enter =
         [](TAnswers& Answers, TForm& Window, const TArticle& Tablets) {
             Answers.Do([](TForm& Lots) { // the first lot has only four
                 EnterCell(GridRows(Lots, "dgrParcels"), 1, "GIVEN_QUANTITY_VISUAL", "4");
                 RunAction(Lots, "acOk");
             });
             ScanAt(Window, Tablets.BARCODE1());
         },
     .Finish = "acClose",
     .Behind = [](TAnswers& Answers) { Answers.CloseWith(mrOk); }}, // the printed protocol
    {.Name = "order",
     .Table = "DELIVERY_ORDER",
     .Begin =
         [](TAnswers& Answers, const TWork& Work) {
             Answers.CloseWith(mrOk);
             Answers.Do([](TForm& Params) {
                 Find<TDVCombo>(Params, "cbxGenType")->SetKeyValue(edByHand);
                 RunAction(Params, "acOk");
             });
             OrderWith(Work);
         },
     .GoOn =
         [](TAnswers& Answers, const TWork& Work) {
             Answers.Click("Yes", "незавършена заявка");
             OrderWith(Work);
         },
     .Enter =
         [](TAnswers&, TForm& Window, const TArticle& Tablets) {
             static_cast<TOrderForm&>(Window).Add({{.ArticleID = Tablets.ID(), .Quantity = 4}},
                                                  ERepeated::Refuse);
         },
     .Finish = "acOk"},
};

void PrintTo(const TKindOfWork& Kind, std::ostream* Out)
{
    *Out << Kind.Name;
}

class UnfinishedWork : public TGoodsTest, public testing::WithParamInterface<TKindOfWork> {
protected:
    UnfinishedWork()
    {
        InstallReports();
        RegisterReportCatalogue();
        AppOptions->SetBackupDir(Folder.path());
        AppOptions->SetUseRecoveryCheck(false);
        AppOptions->AdvancedOptions()->SetDoNotShowDeliveryNoMedicMaxPrice(true);
        General.SetFreeSalePricingPriorityList("");
    }

    void BeginAnd(const TWork& Then)
    {
        Work.Begin(Answers, [&](TForm& Window) {
            Work.Enter(Answers, Window, Tablets);
            Then(Window);
        });
    }
    void Finish(TForm& Window)
    {
        Work.Behind(Answers);
        RunAction(Window, Work.Finish);
    }
    void GoOnAndFinish()
    {
        Work.GoOn(Answers, [this](TForm& Window) { Finish(Window); });
    }
    int Documents() { return RowsOf(Work.Table); }

    const TKindOfWork& Work = GetParam();
    const QScopedValueRollback<bool> OutsideN18{N18Mode, false};
    const TSettingsFolder Remembered;
    const QTemporaryDir Folder;
    const TReportController Reports{nullptr};
    const int Before = Documents();
};

} // namespace

TEST_P(UnfinishedWork, ComesBackWholeAfterAPowerCut)
{
    EXPECT_THROW(BeginAnd([](TForm&) { throw TPowerCut(); }), TPowerCut);
    EXPECT_EQ(Documents(), Before);
    GoOnAndFinish();
    EXPECT_EQ(Documents(), Before + 1);
}

// The database refuses the document, and the user can do something about the reason.
TEST_P(UnfinishedWork, CanBeFinishedOnceWhatRefusedItIsMended)
{
    Change("CREATE EXCEPTION REFUSED 'not now'");
    Change(QString("CREATE TRIGGER REFUSES FOR %1 BEFORE INSERT AS BEGIN EXCEPTION REFUSED; END")
               .arg(Work.Table));
    Answers.DoOtherwise([](TForm& Message) { Message.CloseWith(mrOk); });
    const auto Mend = [] { Change("DROP TRIGGER REFUSES"); };
    bool IsClosed = false;
    Guarded([&] {
        BeginAnd([&](TForm& Window) {
            RunAction(Window, Work.Finish);
            IsClosed = Window.ModalResult() != 0;
            if (!IsClosed) {
                Mend();
                Finish(Window);
            }
        });
    });
    Answers.DoOtherwise({});
    EXPECT_EQ(Documents(), Before + !IsClosed);
    if (IsClosed) {
        Mend();
        GoOnAndFinish();
    }
    EXPECT_EQ(Documents(), Before + 1);
}

class LaidAside : public UnfinishedWork {};

TEST_P(LaidAside, BarsNoOther)
{
    EXPECT_THROW(BeginAnd([](TForm&) { throw TPowerCut(); }), TPowerCut);
    Answers.Click("Cancel"); // leaves it for later
    BeginAnd([this](TForm& Window) { Finish(Window); });
    EXPECT_EQ(Documents(), Before + 1);
    GoOnAndFinish();
    EXPECT_EQ(Documents(), Before + 2);
}

const auto NameOfKind = [](const auto& Info) { return QString(Info.param.Name).remove('-').toStdString(); };
INSTANTIATE_TEST_SUITE_P(Each, UnfinishedWork, testing::ValuesIn(Kinds), NameOfKind);
INSTANTIATE_TEST_SUITE_P(Each, LaidAside, testing::ValuesIn(Kinds), NameOfKind);
