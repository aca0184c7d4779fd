#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/bonuses/ArticleBonusForms.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

class Bonuses : public TOpenPharmacyTest, protected TAtTheKeyboard {
protected:
    // Adds a period for the first half of March.
    Bonuses() { Enter(QDate(2026, 3, 1), QDate(2026, 3, 15)).Save(); }

    TArticleProducerPromo& Enter(QDate Start, QDate End)
    {
        Bonus.Clear();
        Bonus.SetArticleID(Article);
        Bonus.SetAmount(1);
        Bonus.SetStartDate(Start);
        Bonus.SetEndDate(End);
        return Bonus;
    }

    const int Article = There("SELECT MAX(ID) FROM ARTICLE WHERE BARCODE1 > '' AND IS_SALABLE = 'T'").toInt();
    TArticleProducerPromo Bonus;
};

TEST_F(Bonuses, OfAnArticleShareNoDay)
{
    const QDate First(2026, 3, 1), Last(2026, 3, 15);
    for (const auto& [Start, End, IsFree] : {std::tuple(First.addDays(-9), First, false),
                                             {Last, Last.addDays(9), false},
                                             {First.addDays(2), First.addDays(3), false},
                                             {First.addDays(-9), Last.addDays(9), false},
                                             {Last.addDays(1), Last.addDays(9), true}}) {
        Enter(Start, End);
        if (!IsFree)
            Answers.CloseWith(mrOk);
        EXPECT_EQ(Bonus.Validate(), IsFree ? "" : "StartDate") << qPrintable(Start.toString());
        if (IsFree)
            Bonus.Save();
        else
            EXPECT_REFUSAL(Bonus.Save(), "Застъпвате вече съществуващи бонус")
                << "another workstation was quicker";
    }
    Bonus.SetAmount(2);
    EXPECT_EQ(Bonus.Validate(), "") << "it doesn't meet itself";
}

TEST_F(Bonuses, AreEnteredWithABarcode)
{
    TArticleProducerPromoForm List;
    List.show();
    Answers.Do([&](TForm& Form) {
        Answers.CloseWith(mrOk); // without an article
        EnterText(Find<QWidget>(Form, "edAmount"), "0,50");
        RunAction(Form, "acConfirm");
        EXPECT_EQ(Answers.Last(), "Изберете стока за бонуса!");
        Return(Form);
        EXPECT_EQ(Focused(Form), "edCode");
        EnterText(
            Form.focusWidget(),
            There(QString("SELECT BARCODE1 FROM ARTICLE WHERE ID = %1").arg(Article)).toString().trimmed());
        EnterText(Find<QWidget>(Form, "edRemark"), "до изчерпване");
        RunAction(Form, "acConfirm");
    });
    RunAction(List, "acAdd");
    EXPECT_EQ(There("SELECT ARTICLE_ID FROM ARTICLE_PRODUCER_PROMO WHERE AMOUNT = 0.5 AND START_DATE = "
                    "CURRENT_DATE AND END_DATE = CURRENT_DATE"),
              Article);
}

TEST_F(Bonuses, AreEarnedForPacksThatWereNotBroughtBack)
{
    // A sale of which the customer brought something back on the same day.
    const QVariantList Sold = GetQueryValue(R"(SELECT FIRST 1 I.ARTICLE_ID, CAST(S.SALE_DATE AS DATE)
                                               FROM SALE_COR_ITEM C
                                               JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
                                               JOIN SALE S ON S.ID = I.SALE_ID)")
                                  .toList();
    const QDate Day = Sold[1].toDate();
    const double Packs = GetQueryValue(R"(SELECT -SUM(M.QUANTITY) * 1.00 / MAX(F.FACTOR)
                                          FROM STOCK_MOVE M
                                          JOIN MEASURE F ON F.ARTICLE_ID = M.ARTICLE_ID AND F.IS_ATOMIC = 'T'
                                          WHERE M.SOURCE IN (2, 4) AND CAST(M.MOVED_AT AS DATE) = :DAY
                                            AND M.ARTICLE_ID = :ARTICLE)",
                                       {{"DAY", Day}, {"ARTICLE", Sold[0]}})
                             .toDouble();
    ASSERT_GT(Packs, 0);
    Enter(Day, Day).SetArticleID(Sold[0].toInt());
    Bonus.SetTargetPackQuantity(Currency(2 * Packs));
    Bonus.Save();
    Answers.Do([&](TForm& Params) {
        Find<QDateTimeEdit>(Params, "StartDate")->setDate(Day);
        Find<QDateTimeEdit>(Params, "EndDate")->setDate(Day);
        Find<QComboBox>(Params, "UserID")->setCurrentIndex(0);
        Params.CloseWith(mrOk);
    });
    Answers.Do([&](TForm& Report) {
        TDataSet& Rows = GridRows(Report);
        ASSERT_TRUE(Rows.Locate("ARTICLE_ID", Sold[0]));
        EXPECT_DOUBLE_EQ(Rows["TOTAL_AMOUNT"].AsFloat(), Packs) << "a lev for each";
        EXPECT_EQ(Rows["TARGET_PERCENT"].AsFloat(), 50);
        EXPECT_EQ(Rows["TARGET_TOTAL_AMOUNT"].AsFloat(), 0);
        Report.CloseWith(mrCancel);
    });
    ExecuteProducerBonusReport();
}
