#include "Src/core/N18Mode.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/nzok-dialogs/list/SalesNZOKForm.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"
#include "Tests/Support/Windows.h"

namespace {

class PrescriptionList : public TFundCounterTest {
protected:
    PrescriptionList() { CreditNoteHooks.LoadPrescription = LoadPrescription; }
    ~PrescriptionList() override { CreditNoteHooks.LoadPrescription = {}; }

    // Adds a prescription by the list's F5.
    void Add(TSalesNZOKForm& List, const std::function<void(TForm& Editor)>& Finish)
    {
        Answers.Do([&](TForm& Editor) {
            FillHead(Editor, NewPatient);
            FillLine(Editor, "I10", "CF101", "30");
            Finish(Editor);
        });
        List.acAdd->Execute();
    }
    static TDataSet& RowsOf(TForm& List, const char* Grid = "dgrSales") { return GridRows(List, Grid); }
};

} // namespace

TEST_F(PrescriptionList, AStornoReturnsGoodsAndMoneyAndFreesTheNumber)
{
    const int Stock = FundStock("CF101");
    const Currency Drawer = Desk.Device->Till.Cash();
    TSalesNZOKForm List;
    Add(List, [](TForm&) { Confirm(); });
    ASSERT_EQ(RowsOf(List)["SALE_ID"].AsInteger(), LastSale());
    EXPECT_EQ(Desk.Device->Till.Cash(), Drawer + RowsOf(List)["SALE_TOTAL_DISCOUNTED"].AsCurrency());

    Answers.Click("OK"); // says that it can only be taken back as a whole
    Answers.Do([](TForm&) { Confirm(); });
    Answers.Click("acOk"); // the reason for the storno
    Answers.Click("OK");   // the till has enough money
    List.acDelete->Execute();
    EXPECT_EQ(FundStock("CF101"), Stock);
    EXPECT_EQ(Desk.Device->Till.Cash(), Drawer);
    ASSERT_EQ(Desk.Receipts().size(), 2u);
    EXPECT_EQ(Desk.Receipts()[1].Total, RowsOf(List)["SALE_TOTAL_DISCOUNTED"].AsCurrency());
    EXPECT_EQ(RowsOf(List)["N18_IS_STORNED"].AsString(), "T");
    EXPECT_EQ(RowsOf(List)["PRESCRIPTION_NO"].AsInteger(), 0);
}

TEST_F(PrescriptionList, WithoutTheOrdinanceAReportedOneComesBackForTheCorrectingSpecification)
{
    const int Stock = FundStock("CF101");
    TSalesNZOKForm List;
    Add(List, [](TForm&) { Confirm(); });
    const int ID = LastSale();
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID", {{"ID", ID}});
    Change(
        "INSERT INTO FUND_REPORT (ID, FIRST_DAY, LAST_DAY, IS_AT_FUND) VALUES (1, CURRENT_DATE, CURRENT_DATE, 'T')");
    Change("INSERT INTO FUND_REPORT_LINE (SALE_ID, FUND_REPORT_ID, NZOK_CODE) VALUES (:ID, 1, 'CF101')",
           {{"ID", ID}});
    const QScopedValueRollback Unregulated(N18Mode, false);
    TSalesNZOKForm Unbound;
    Unbound.LoadSales(true);
    ASSERT_TRUE(RowsOf(Unbound).Locate("SALE_ID", ID));
    Answers.Click("Yes");
    Unbound.acDelete->Execute();
    EXPECT_THAT(Answers.Seen().last(), Says("коригиращата спецификация"));
    EXPECT_EQ(FundStock("CF101"), Stock);
    EXPECT_EQ(There(QString("SELECT MIN(IS_STORNED) FROM SALE_ITEM WHERE SALE_ID = %1").arg(ID)), "T");
}

TEST_F(PrescriptionList, AfterAFailedReceiptTheSecondTryPrintsForTheSameSale)
{
    TSalesNZOKForm List;
    Add(List, [&](TForm& Editor) {
        Desk.PullOutWhen([&](const TTill&) { return NewSales() > 0; });
        Told(Confirm);
        EXPECT_TRUE(Editor.isVisible());
        Desk.PullOutWhen({});
        Desk.PlugIn();
        Confirm();
    });
    EXPECT_EQ(NewSales(), 1);
    EXPECT_EQ(Desk.Receipts().size(), 1u);
    EXPECT_EQ(RowsOf(List)["IS_TICKET_PRINTED"].AsString(), "T");
}

TEST_F(PrescriptionList, OneWithoutAReceiptGetsItOrIsVoided)
{
    const int Stock = FundStock("CF101");
    TSalesNZOKForm List;
    const auto StoreUnprinted = [&](const QString& MKB, const QString& Code) {
        ASSERT_TRUE(Serve([&](TForm& Editor) {
            FillHead(Editor, NewPatient);
            FillLine(Editor, MKB, Code, "30");
            Confirm();
        }));
        Change("UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID", {{"ID", LastSale()}});
        List.LoadSales(true);
        ASSERT_TRUE(RowsOf(List).Locate("SALE_ID", LastSale()));
    };
    StoreUnprinted("E78.0", "CF141");
    Answers.Click("Yes");
    List.acPrintSaleTicket->Execute();
    ASSERT_EQ(Desk.Receipts().size(), 2u);
    EXPECT_EQ(Desk.Receipts()[1].Total, Desk.Receipts()[0].Total);
    List.acRegisterVoidSale->Renew();
    EXPECT_FALSE(List.acRegisterVoidSale->isEnabled());

    StoreUnprinted("I10", "CF102");
    Change("UPDATE N18_SALE SET IS_STORNED = 'T' WHERE ID = :ID", {{"ID", LastSale()}});
    List.LoadSales(true);
    ASSERT_TRUE(RowsOf(List).Locate("SALE_ID", LastSale()));
    List.acPrintSaleTicket->Renew();
    EXPECT_FALSE(List.acPrintSaleTicket->isEnabled()) << "nobody pays for what came back";

    StoreUnprinted("I10", "CF101");
    EXPECT_THAT(Told([&] { List.acRegisterVoidSale->Execute(); }), Says("анулирана"));
    EXPECT_EQ(FundStock("CF101"), Stock);
    EXPECT_FALSE(RowsOf(List).Locate("SALE_ID", LastSale()));
}

TEST_F(PrescriptionList, EachFilterKeepsItsOwn)
{
    QList<int> IDs;
    for (const auto& [MKB, Code] : {std::pair("I10", "CF101"), {"E78.0", "CF141"}, {"I10", "CF102"}}) {
        ASSERT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
            FillHead(Editor, NewPatient);
            FillLine(Editor, MKB, Code, "30");
            Editor.Prescription().SetIsChecked(!IDs.isEmpty());
            Editor.Prescription().SetEPrescriptionBarcode(IDs.size() == 2 ? "2200000001" : "");
            Editor.Prescription().SetEPrescriptionRawData("{}");
            Confirm();
        }));
        IDs << LastSale();
    }
    Change("UPDATE SALE SET CUSTOMER_ID = 0 WHERE ID = :ID", {{"ID", IDs[1]}});

    TSalesNZOKForm List;
    auto& Filter = *Find<QComboBox>(List, "cbxPrescriptions");
    for (const int ID : IDs) {
        QTest::keyClick(&Filter, Qt::Key_Down);
        EXPECT_EQ(std::pair(RowsOf(List).RowCount(), RowsOf(List)["SALE_ID"].AsInteger()), std::pair(1, ID))
            << qPrintable(Filter.currentText());
    }
}

TEST_F(PrescriptionList, EarlierSalesOfEveryKindAreListedNewestFirstUpToTheLimit)
{
    const auto Busiest = [&](int SaleType) {
        return There(
                   QString(
                       "SELECT FIRST 1 CUSTOMER_ID FROM SALE WHERE SALE_TYPE_ID = %1 GROUP BY 1 ORDER BY COUNT(*) DESC")
                       .arg(SaleType))
            .toInt();
    };
    for (const auto& [Mode, SaleType] :
         {std::pair(EEarlierSales::OfFund, 2), std::pair(EEarlierSales::Free, 1)}) {
        const int Customer = Busiest(SaleType);
        Answers.Do([&](TForm& Earlier) {
            Find<QWidget>(Earlier, "edLastXPrescriptions")->setFocus();
            Press(Qt::Key_A, Qt::ControlModifier);
            EXPECT_THAT(Told([] { Scan("0"); }), Says("по-голямо от 0"));
            Scan("2");
            EXPECT_EQ(RowsOf(Earlier, "dgrData").RowCount(), 2);
            RowsOf(Earlier, "dgrData").First();
            Confirm();
        });
        EXPECT_EQ(
            ExecutePatientPrescriptionsInfo(Customer, Mode),
            There(
                QString(
                    "SELECT FIRST 1 ID FROM SALE WHERE CUSTOMER_ID = %1 AND SALE_TYPE_ID = %2 ORDER BY SALE_DATE DESC")
                    .arg(Customer)
                    .arg(SaleType)));
    }

    Answers.Do([](TForm& Earlier) {
        Press(Qt::Key_Return);
        EXPECT_TRUE(Earlier.isVisible());
        Press(Qt::Key_Escape);
    });
    EXPECT_EQ(ExecutePatientPrescriptionsInfo(25, EEarlierSales::OfVeteran), -1);
}
