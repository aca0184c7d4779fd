#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/bonuses/ArticleBonusForms.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

class Bonuses : public TOpenPharmacyTest, protected TAtTheKeyboard {
protected:
    // The first half of March is taken.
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
            EXPECT_THROW(Bonus.Save(), EError) << "another workstation was quicker";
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
