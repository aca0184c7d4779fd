#include "Src/counter/closing/SaleAddOn.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/special-sales/drugs/DrugSaleEditDlgForm.h"
#include "Src/special-sales/veterans/VetSaleEditDlgForm.h"
#include "Src/special-sales/wholesale/WholeSaleEditDlgForm.h"
#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"

namespace {

// Takes a lev off each pack, as a card programme does.
class TTrialAddOn : public TSaleAddOn {
public:
    explicit TTrialAddOn(TSaleHost& Host) : FHost(Host) { Host.AddPage("Проба", FPage); }

    void Shown() override
    {
        FHost.ShowPage(FPage, false);
        if (!FHost.Document().IsNew())
            return;
        FHost.Document().SetPfizerCustomerCard("555");
        FHost.Document().ChangeDiscountMethod(dmMathematical);
        FHost.Refresh();
    }
    void ArticleSet(TSaleLine& Line, const QString&) override
    {
        Line.SetCard({.Programme = cpPfizer, .USPDiscountSum = 1, .MaxPackQuantity = 2});
    }
    bool AcceptLine(TSaleLine& Line) override
    {
        EXPECT_GT(Line.DistributedQuantity(), 0);
        return Line.IsWithinMaxPackQuantity();
    }
    void Completed() override { TSaleNZOKNoForm().ShowLines("Проба", {"Натрупани точки: 7"}); }

private:
    TSaleHost& FHost;
    QLabel* const FPage = new QLabel("Страница за проба");
};

} // namespace

class TrialAddOn : public TFundCounterTest {
protected:
    TrialAddOn()
    {
        SaleAddOns = {[](TSaleHost& Host) { return std::make_unique<TTrialAddOn>(Host); }};
        General.SetHasPfizerContractNew(true);
        General.SetSALE_DISCOUNT_METHOD(0);
        AppOptions->SetDirectSaleType(dstAutomaticLots);
        AppOptions->SetShowPrescriptionNoOnConfirm(false);
    }
    ~TrialAddOn() override { SaleAddOns.clear(); }

    // Enters a new sale up to its confirmation. Answers what the card has taken off the price.
    template <typename TEditor>
    Currency Try(TEditor&& Editor, const std::function<void()>& Enter)
    {
        const int Before = LastSale();
        Answers.Do([&](TForm&) {
            Enter();
            const auto* Pages = Editor.template findChild<QTabWidget*>();
            EXPECT_FALSE(Pages->isTabVisible(Pages->count() - 1));
            EXPECT_EQ(Editor.Document().DiscountMethod(), dmMathematical);
            Answers.Do([](TForm& Note) {
                ASSERT_TRUE(dynamic_cast<TSaleNZOKNoForm*>(&Note));
                EXPECT_EQ(Find<QLabel>(Note, "lblLines")->text(), "Натрупани точки: 7");
                Press(Qt::Key_Return);
            });
            Confirm();
        });
        EXPECT_TRUE(Editor.Execute()) << Answers.Last();
        EXPECT_GT(LastSale(), Before);
        Change("UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID", {{"ID", LastSale()}});
        return There(
                   "SELECT SUM(DISCOUNT_SUM) FROM FUND_SALE_ITEM WHERE SALE_ID = (SELECT MAX(ID) FROM SALE)")
            .value<Currency>();
    }

    // Expects that the programme was told the price that the customer pays.
    template <typename TEditor>
    void ExpectClosed(TEditor&& Editor)
    {
        Answers.Do([&](TForm&) {
            EXPECT_FALSE(Editor.IsEditable());
            Press(Qt::Key_Escape);
        });
        Editor.Execute();
    }

    static void EnterDrugForm()
    {
        Press(Qt::Key_Return);
        Press(Qt::Key_Return);
        for (const char* Text : {"0077001", "0100010007", "4803149910"})
            Scan(Text);
        Scan(AspirinCode);
        Scan("20");
    }
};

TEST_F(TrialAddOn, GivesTermsSwitchesTheMethodHidesItsPageAndShowsItsNoteInEveryEditor)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    EXPECT_EQ(Try(TSaleEditDlgForm(), [&] { Scan(SyrupCode); }), 1);
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(6.5));
    TSaleEditDlgForm Retail;
    Retail.LoadSale(LastSale());
    ExpectClosed(Retail);

    const int Buyer = There("SELECT ID FROM INVOICE WHERE BULSTAT = '999900187'").toInt();
    Answers.Do([Buyer](TForm& Lookup) {
        ASSERT_TRUE(Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Buyer));
        Lookup.CloseWith(mrOk);
    });
    EXPECT_EQ(Try(TWholeSaleEditDlgForm(), [&] { Scan(SyrupCode); }), 1);

    Change(
        R"(UPDATE OR INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, MAX_PRICE, IS_ACTIVE, PRESCRIPTION_TYPE_ID, PRESCRIPTION_PERIOD)
           VALUES (:ID, 'XV001', 8, 'T', 8, 30))",
        {{"ID", Syrup}});
    EXPECT_EQ(Try(TVetSaleEditDlgForm(),
                  [&] {
                      Scan(There("SELECT EGN FROM PATIENT WHERE ID = 16").toString());
                      GoTo("edDoctorUIN");
                      Scan(Doctor);
                      GoTo("edAmbSheetNo");
                      Scan("701");
                      Scan("1");
                      Press(Qt::Key_F2);
                      Scan(SyrupCode);
                  }),
              1);

    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE ID = :ID", {{"ID", Aspirin}});
    EXPECT_EQ(Try(TDrugSaleEditDlgForm(), EnterDrugForm), 1);
    ExpectClosed(TDrugSaleEditDlgForm(LastSale()));

    TSaleNZOKEditDlgForm Fund;
    EXPECT_EQ(Try(Fund,
                  [&] {
                      FillHead(Fund, NewPatient);
                      FillLine(Fund, "I10", "CF110", "28");
                      Find<QWidget>(Fund, "edQuantity")->setFocus();
                      Answers.Do([](TForm&) { Confirm(); });
                      Scan("84");
                      Return(Fund);
                      EXPECT_EQ(Focused(Fund), "edQuantity");
                      EXPECT_EQ(Fund.Prescription().GetItem(0).GivenQuantity(), 0);
                      Answers.Do([](TForm&) { Confirm(); });
                      Scan("28");
                      Return(Fund);
                  }),
              1);
    TSaleNZOKEditDlgForm Stored;
    Stored.LoadSale(LastSale());
    ExpectClosed(Stored);
}
