#include "Platform/grid/GridFilter.h"
#include "Platform/values/Format.h"
#include "Src/core/documents/InvCor.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"
#include "Src/stock/availability/ArticleAvailabilityForm.h"
#include "Tests/Src/stock/counting/Counting.h"
#include "Tests/Support/Keys.h"

class StockCard : public TCountingTest {
protected:
    static void Move(int TypeID, int LotID, int Quantity)
    {
        ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
            EXPECT_TRUE(TakeWithInvCor(InsertInvCor({TypeID, N18Now(), -1}).ID, LotID, -Quantity));
        });
    }

    TStockCard Card;
};

TEST_F(StockCard, LeadsFromTheOpeningBalanceToTheStockOfEveryStore)
{
    const int Free = Receive(Funded, 30), Fund = Receive(Funded, 50, dkNZOK),
              Lent = Receive(Funded, 70, dkConsignment);
    Sell(Free, 1);
    Move(2, Fund, 2);
    Move(5, Lent, -4);
    for (const auto& [Store, Types] : {std::pair(0, "1, 2, 3"), {1, "1, 3"}, {2, "2"}, {3, "3"}}) {
        const QVariant Stock = GetQueryValue(QString(R"(SELECT SUM(L.QUANTITY_LEFT)
                                                        FROM DELIVERY_ITEM L JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                                        WHERE L.ARTICLEID = :ID AND D.DEL_TYPE_ID IN (%1))")
                                                 .arg(Types),
                                             {{"ID", Funded.ID()}});
        for (int DaysAgo : {0, 40, 4000}) {
            Card.Load(Funded.ID(), N18Date().addDays(-DaysAgo), N18Date(), Store);
            EXPECT_EQ(Card.Closing(), Stock.toInt()) << Store << " from " << DaysAgo;
        }
        EXPECT_EQ(Card.Opening, 0);
    }
}

TEST_F(StockCard, ValuesEachKindOfMovement)
{
    const int Lent = Receive(Tablets, 30, dkConsignment);
    Sell(Lent, 10);
    Change("UPDATE SALE_ITEM SET DISCOUNT = 10 WHERE DELIVERY_ITEM_ID = :ID", {{"ID", Lent}});
    Change("UPDATE SALE SET SALE_TYPE_ID = 1, DOCUMENT_NO = 90000, DISCOUNT = 0, DISCOUNT_METHOD = 1 "
           "WHERE ID = (SELECT MAX(ID) FROM SALE)");
    TakeBack(Lent, 0);
    Change("UPDATE SALE_COR_ITEM SET DELTA_PRICE = -5 WHERE DELTA_QUANTITY = 0");
    TakeBack(Lent, 4);
    Move(3, Lent, -5);
    Move(1, Lent, 0);
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = -1, OLD_QUANTITY_LEFT = 30 WHERE QUANTITY = 0");

    Card.Load(Tablets.ID(), N18Date().addYears(-1), N18Date(), 3);
    const auto Side = [](const TStockCardSide& Of) {
        return Format("%d %.2f %.2f", {Of.Quantity, Of.AtBuyPrice, Of.AtSalePrice}).toStdString();
    };
    EXPECT_EQ(Side(Card.In), "30 33,00 45,00");
    EXPECT_EQ(Side(Card.Out), "11 13,20 12,90");
    Card.InPacks = true;
    EXPECT_EQ(Card.QuantityText(Card.Closing()), "1,90");
}

TEST_F(StockCard, StandsUnderTheStockByLotOrByArticle)
{
    Receive(Tablets, 30, dkConsignment, "А");
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 15.55 WHERE ID = :ID",
           {{"ID", Receive(Tablets, 5, dkConsignment, "Б")}});
    Move(1, GetQueryValue("SELECT MAX(ID) FROM DELIVERY_ITEM").toInt(), 0);
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = -1 WHERE ID = (SELECT MAX(ID) FROM INV_COR_ITEM)");
    TArticleAvailabilityForm Window;
    TGrid& Grid = *Find<TGrid>(Window, "dgrAvailability");
    TDataSet& Stock = *Grid.DataSet();
    Find<TDVCombo>(Window, "cbDeliveryType")->SetKeyValue(1);
    EXPECT_FALSE(Stock.Locate("ARTICLE_ID", Tablets.ID()));

    Find<TDVCombo>(Window, "cbDeliveryType")->SetKeyValue(3);
    ASSERT_TRUE(Stock.Locate("ARTICLE_ID", Tablets.ID()));
    EXPECT_EQ(Stock["QUANTITY_LEFT_IN_PACK"].AsFloat(), 3.5);
    EXPECT_EQ(Stock["PATIENT_PRICE"].AsCurrency(), Currency(15.28));
    EXPECT_TRUE(Stock["PARCEL_PARCEL_NO"].IsNull());

    Grid.SortBy("QUANTITY_LEFT");
    Grid.Filter().SetActive(true);
    Grid.Filter().SetText("ARTICLE_CYR_NAME", Tablets.CYR_NAME());
    Grid.Filter().Apply();
    Find<QCheckBox>(Window, "cbxIsDetailedReport")->setChecked(true);
    ASSERT_EQ(Stock.RowCount(), 2);
    EXPECT_EQ(Stock.Value(0, "PARCEL_PARCEL_NO"), "Б");
    EXPECT_EQ(Stock.Value(0, "DELIVERY_ITEM_BUY_PRICE").value<Currency>(), Currency(11));
    RunAction(Window, "acFilters");
    EXPECT_EQ(Stock.RowCount(), 2) << "the key leads to the filters and clears none";
    EXPECT_TRUE(Find<QLabel>(Window, "lblFilters")->text().contains("Наименование: " + Tablets.CYR_NAME()));

    RunAction(Window, "acChoose");
    EXPECT_TRUE(Find<QLabel>(Window, "lblBalances")->text().endsWith("Крайно салдо : 35"));

    Grid.Filter().Clear();
    Window.show();
    TAtTheKeyboard::Return(Window);
    for (const TArticle* Article : {&Syrup, &Tablets}) {
        Receive(*Article, 1, dkConsignment);
        Grid.setFocus();
        RunAction(Window, "acRefresh");
        Stock.First();
        TypeText(&Grid, Article->BARCODE1());
        QTest::keyClick(&Grid, Qt::Key_Return);
        EXPECT_EQ(Find<QLabel>(Window, "lblArticle")->text(), Article->CYR_NAME()) << "of the scanned code";
    }

    const TMisplacedScans Scans;
    auto* Since = Find<QDateTimeEdit>(Window, "dtpFrom");
    const QDate Before = Since->date();
    Since->setFocus();
    ScanAt(Window, Syrup.BARCODE1());
    EXPECT_EQ(Find<QLabel>(Window, "lblArticle")->text(), Syrup.CYR_NAME()) << "the next one is no date";
    Grid.setFocus();
    EXPECT_EQ(Since->date(), Before);

    Find<QWidget>(Window, "dgrCard")->setFocus();
    ScanAt(Window, Tablets.BARCODE1());
    EXPECT_EQ(Find<QLabel>(Window, "lblArticle")->text(), Tablets.CYR_NAME()) << "nor a search in the card";

    QDialog Dialog(&Window);
    QLineEdit Name(&Dialog);
    Dialog.show();
    Name.setFocus();
    ASSERT_TRUE(QTest::qWaitFor([&] { return Name.hasFocus(); }));
    Answers.Click("OK");
    ScanAt(Dialog, Syrup.BARCODE1());
    EXPECT_EQ(Find<QLabel>(Window, "lblArticle")->text(), Tablets.CYR_NAME()) << "the list is behind it";
}
