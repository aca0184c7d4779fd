#include "Src/nomenclatures/bonuses/BonusReport.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/Windows.h"

class BonusReport : public TOwnGoodsTest {
protected:
    void Promise(int Article, double ForAPack, int Target)
    {
        Change(
            R"(INSERT INTO ARTICLE_PRODUCER_PROMO (ID, ARTICLE_ID, START_DATE, END_DATE, AMOUNT, TARGET_PACK_QUANTITY)
               VALUES (NEXT VALUE FOR ARTICLE_PRODUCER_PROMO_ID, :ARTICLE, CURRENT_DATE, CURRENT_DATE, :AMOUNT, :TARGET))",
            {{"ARTICLE", Article}, {"AMOUNT", ForAPack}, {"TARGET", Target}});
    }
    int SellOne(int Article, const QString& Quantity)
    {
        const auto Sale = NewSale();
        Sell(*Sale, Article, Quantity);
        Sale->Save();
        return Sale->ID();
    }
};

TEST_F(BonusReport, CountsWhatStayedWithTheCustomers)
{
    const int Tablets = NewArticle(3), Syrup = NewArticle();
    NewLot(Tablets, 5, 10);
    NewLot(Syrup, 9, 10);
    Promise(Tablets, 0.9, 1);
    Promise(Syrup, 0.5, 5);
    for (int Sale = 0; Sale < 3; ++Sale) // sells a third of a pack each time
        SellOne(Tablets, "0/1");
    TSaleCorrection Note;
    Note.PrepareForSale(SellOne(Syrup, "7"));
    Note.Items[0].SetDeltaQuantity(-3);
    Note.Save();
    Change("UPDATE SALE_ITEM SET SOLD_AT = CURRENT_DATE - 1 WHERE SALE_ID = :ID", // merged, and earned then
           {{"ID", SellOne(Syrup, "1")}});

    Answers.CloseWith(mrOk);
    Answers.Do([&](TForm& Report) {
        TDataSet& Rows = GridRows(Report);
        const auto Row = [&](int Article) {
            EXPECT_TRUE(Rows.Locate("ARTICLE_ID", Article));
            return std::tuple(Rows["GIVEN_PACK_QUANTITY"].AsFloat(), Rows["TOTAL_AMOUNT"].AsCurrency(),
                              Rows["TARGET_PERCENT"].AsFloat(), Rows["TARGET_TOTAL_AMOUNT"].AsCurrency());
        };
        EXPECT_EQ(Row(Tablets), std::tuple(1, Currency(0.9), 100, Currency(0.9)));
        EXPECT_EQ(Row(Syrup), std::tuple(4, Currency(2), 80, Currency()));
        Report.CloseWith(mrCancel);
    });
    ExecuteProducerBonusReport();
}
