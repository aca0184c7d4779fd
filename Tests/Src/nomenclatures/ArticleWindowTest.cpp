#include "Platform/data/DataSet.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"
#include "Src/nomenclatures/article-windows/ArticleNomForm.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <QTest>

namespace {

// Presses keys in whatever control of the window has the focus.
class TKeyboard {
public:
    explicit TKeyboard(QWidget& Window) : FWindow(Window) {}

    void operator()(const char* Text) const { TypeText(Focus(), Text); }
    void operator()(Qt::Key Key, Qt::KeyboardModifiers Modifiers = Qt::NoModifier) const
    {
        QTest::keyClick(Focus(), Key, Modifiers);
    }

private:
    QWidget* Focus() const
    {
        QApplication::setActiveWindow(&FWindow);
        return FWindow.focusWidget();
    }

    QWidget& FWindow;
};

class ArticleWindow : public TOpenPharmacyTest {
protected:
    // The article's properties that the user can change in this window.
    static QStringList Changeable(TArticleNomDetailForm& Form)
    {
        QStringList Result;
        for (QWidget* Widget : Form.findChildren<QWidget*>())
            if (const auto* Control = dynamic_cast<IObjectControl*>(Widget))
                if (Widget->isEnabled() && Control->Binding().DataObject()->inherits("TArticle") &&
                    !qobject_cast<QLabel*>(Widget) && Widget != Form.findChild<QWidget*>("memDescription"))
                    Result += Control->Binding().DataProperty();
        Result.sort();
        return Result;
    }
};

} // namespace

TEST_F(ArticleWindow, TakesANewArticleByKeyboard)
{
    TArticleNomForm List;
    List.show();
    Answers.Do([this](TForm& Form) {
        const TKeyboard Press(Form);
        Press("O'Hara 10 mg");
        Press(Qt::Key_Return);
        Press("О'Хара 10 мг");
        EnterText(Find<QWidget>(Form, "edBarcode1"), "5901234123457");
        EnterText(Find<QWidget>(Form, "edBarcode2"), "96385074");
        Find<QWidget>(Form, "cbIsMedicine")->setFocus();
        Press(Qt::Key_Space);
        Form.findChild<TAction*>("acOK")->Renew();
        EnterText(Find<QWidget>(Form, "edDirectSaleMaxPrice"), "12,30");
        Answers.Do([](TForm& Measures) {
            const TKeyboard Press(Measures);
            for (const auto& [Name, Factor] : {std::pair{"Б", "3"}, {"Т", "30"}}) {
                Press(Qt::Key_F5);
                Press(Name);
                Press(Qt::Key_Tab);
                Press(Factor);
                Press(Qt::Key_Tab);
            }
            Press(Qt::Key_Return, Qt::ControlModifier);
        });
        Press(Qt::Key_F11);
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    TKeyboard{List}(Qt::Key_F5);

    TArticle Article;
    ASSERT_TRUE(Article.Load(FindArticleIDByBarcode("96385074")));
    EXPECT_EQ(Article.CYR_NAME(), "О'Хара 10 мг");
    EXPECT_EQ(Article.DIRECT_SALE_MAX_PRICE(), Currency(12.3));
    EXPECT_EQ(QuantityToMeasuresText(45, Article.PackMeasureID(), Article.Measures()), "1/1/5");
    EXPECT_EQ(FindArticleIDByBarcode("5901234123457"), Article.ID());
}

TEST_F(ArticleWindow, APackGivesItsBarcodeWhereverTheFocusStands)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(111));
    Article.SetBARCODE1("");
    Article.SetBARCODE2("");
    TArticleNomDetailForm Form(Article, false);
    Form.show();
    Form.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
    const QString Name = Article.ANAME();
    const double Reserve = Article.MIN_RESERVE();
    ScanAt(Form, "5901234123457");
    Find<QWidget>(Form, "edMinReserve")->setFocus();
    ScanAt(Form, "96385074");
    TKeyboard{Form}(Qt::Key_Return); // one Enter more than the scanner sends
    EXPECT_EQ(Article.BARCODE1(), "5901234123457");
    EXPECT_EQ(Article.BARCODE2(), "96385074");
    EXPECT_EQ(Article.ANAME(), Name);
    EXPECT_EQ(Article.MIN_RESERVE(), Reserve);

    const TKeyboard Press(Form);
    Find<QWidget>(Form, "edBarcode1")->setFocus();
    Press(Qt::Key_Return);
    Press(Qt::Key_Return); // must not press the button beside the field
    EXPECT_EQ(Article.BARCODE1(), "5901234123457");
}

TEST_F(ArticleWindow, OpeningItIsNoChange)
{
    for (const int ID : {111, 39}) { // the first isn't a medicine of the fund
        TArticle Article;
        ASSERT_TRUE(Article.Load(ID));
        TArticleNomDetailForm Form(Article, false);
        Form.show();
        EXPECT_FALSE(Article.IsModified()) << ID;
    }
}

TEST_F(ArticleWindow, AsksBeforeItDropsWhatWasChangedInItsListsOnly)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(111));
    TArticleNomDetailForm Form(Article, false);
    Form.show();
    Article.GetSubstitudes().AddArticle(39);
    for (const char* Answer : {"No", "Yes"}) {
        Answers.Click(Answer);
        RunAction(Form, "acCancel");
        EXPECT_EQ(Form.isVisible(), QString(Answer) == "No");
    }
}

TEST_F(ArticleWindow, IsFoundInTheListByNameAndByEachBarcode)
{
    Change("UPDATE ARTICLE SET BARCODE2 = '96385074' WHERE ID = 20");
    AddAdditionalBarcode("5901234123457", 30);
    try {
        AddAdditionalBarcode("5901234123457", 20); // as another workstation would at the same moment
        ADD_FAILURE();
    } catch (const EError& Refusal) {
        EXPECT_TRUE(Refusal.Message().contains("вече се използва")) << Refusal.Message().toStdString();
    }
    TArticleNomForm List;
    List.show();
    TDataSet& Rows = *Find<TGrid>(List, "dgrArticles")->DataSet();
    const TKeyboard Press(List);
    const QString Name = GetArticleCyrName(10);
    Press(Name.toLower().toUtf8());
    EXPECT_EQ(Rows["CYR_NAME"].AsString(), Name);
    for (const auto& [Barcode, ID] : {std::pair{"96385074", 20}, {"5901234123457", 30}}) {
        Press(Barcode);
        Press(Qt::Key_Return);
        EXPECT_EQ(Rows["ID"].AsInteger(), ID);
    }
    Press("5901234123458");
    Answers.Click("OK");
    Press(Qt::Key_Return);
    EXPECT_EQ(Rows["ID"].AsInteger(), 30);
}

TEST_F(ArticleWindow, LetsAUserWithoutRightsChangeWhatTheOptionsLeaveOpen)
{
    LogIn("Стефан Колев");
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    {
        TArticleNomDetailForm Form(Article);
        Form.acOK->Renew();
        EXPECT_EQ(Changeable(Form), QStringList());
        QStringList Allowed;
        for (TAction* Action : Form.findChildren<TAction*>())
            if (Action->Renew(); Action->isEnabled() && Action != Form.acLaunchArticleHistoryReport)
                Allowed += Action->objectName();
        EXPECT_EQ(Allowed.join(' '), "acCancel acMeasures acSupplierCodes acAdditionalBarcodes acPrintLabel")
            << "only to look";
    }
    General.SetUnlockArticlePropsWhenUserHasNoRights(true);
    TArticleNomDetailForm Form(Article);
    Form.acOK->Renew();
    EXPECT_EQ(Changeable(Form), QStringList({"ADDITIONAL_INFO", "NZOK_SHELF_ID", "SHELF_ID",
                                             "SHOW_ADDITIONAL_INFO_IN_DIRECT_SALE"}));
    EXPECT_TRUE(Form.acOK->isEnabled());
    EXPECT_TRUE(Find<QPlainTextEdit>(Form, "memDescription")->isReadOnly());
}

TEST_F(ArticleWindow, LeavesTheFundsDataToTheFund)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(
        GetQueryValue("SELECT FIRST 1 ID FROM ARTICLE_NZOK WHERE NZOK_CODE IS NOT NULL").toInt()));
    TArticleNomDetailForm Form(Article);
    Form.show();
    EXPECT_FALSE(Changeable(Form).contains("MAX_PRICE"));
    EXPECT_FALSE(Changeable(Form).contains("PRODUCER_ID"));
    EXPECT_TRUE(Changeable(Form).contains("MIN_RESERVE_NZOK"));
    Form.acEnableOrDisableNZOkActAwareControls->Execute();
    EXPECT_TRUE(Changeable(Form).contains("MAX_PRICE"));
}

TEST_F(ArticleWindow, LeadsToWhatIsWrong)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    TArticleNomDetailForm Form(Article);
    Form.show();
    Article.SetNZOK_CODE("?");
    Answers.Click("OK");
    Form.acOK->Execute();
    EXPECT_TRUE(Form.isVisible());
    EXPECT_EQ(Form.focusWidget(), Find<QWidget>(Form, "edNZOKCode")) << "on another page";

    Article.SetNZOK_CODE("");
    Article.SetIS_SALABLE(false);
    Answers.Click("No", "искате да я деактивирате?");
    Form.acOK->Execute();
    EXPECT_TRUE(Form.isVisible()) << "there is stock of it";
    Answers.Click("Yes");
    Form.acOK->Execute();
    EXPECT_EQ(Form.ModalResult(), mrOk);
}

TEST_F(ArticleWindow, AsksBeforeThereAreTwoOfAName)
{
    TArticle Known, New;
    ASSERT_TRUE(Known.Load(1));
    New.SetANAME(Known.ANAME()); // the names come from a supplier's file
    New.SetCYR_NAME(Known.CYR_NAME());
    Answers.Do([this](TForm& Form) {
        Answers.Click("No");
        RunAction(Form, "acOK");
        EXPECT_TRUE(Form.isVisible());
        Answers.Click("Yes");
        RunAction(Form, "acOK");
    });
    EXPECT_TRUE(New.AddNew());

    Answers.Click("No"); // several known names are asked about at once
    EXPECT_FALSE(ConfirmArticleNames({"Съвсем нова", Known.CYR_NAME()}));
    EXPECT_TRUE(Answers.Last().find(Known.CYR_NAME().toStdString()) != std::string::npos);
    EXPECT_TRUE(ConfirmArticleNames({"Съвсем нова"}));
}

TEST_F(ArticleWindow, MakesFreeBarcodes)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(5));
    Article.SetBARCODE1("");
    Article.SetBARCODE2("");
    TArticleNomDetailForm Form(Article);
    Form.show();
    Form.acGenerateBarcode1->Execute();
    EXPECT_EQ(Article.BARCODE1(), "00000055");
    Change("UPDATE ARTICLE SET BARCODE2 = '00000055' WHERE ID = 6");
    Form.acGenerateBarcode2->Execute();
    EXPECT_TRUE(Article.BARCODE2().startsWith("0001005")) << qPrintable(Article.BARCODE2());
}

TEST_F(ArticleWindow, GivesItsPromotionsToAShelf)
{
    const int ShelfID = GetQueryValue("SELECT SHELF_ID FROM ARTICLE WHERE ID = 1").toInt();
    const int OnShelf =
        GetQueryValue("SELECT COUNT(*) FROM ARTICLE WHERE SHELF_ID = :ID", {{"ID", ShelfID}}).toInt();
    const auto Stored = [] { return GetQueryValue("SELECT COUNT(*) FROM ARTICLE_PROMOTIONS").toInt(); };
    Change("DELETE FROM ARTICLE_PROMOTIONS");
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    TArticleNomDetailForm Form(Article);
    Form.show();
    TDataSet& Promotions = *Find<TGrid>(Form, "dgrPromotions")->DataSet();
    Form.acAddPromotion->Execute();
    EXPECT_REFUSAL(Promotions.Post(), "въведете процент отстъпка") << "neither discount nor start";
    Promotions["DISCOUNT_PERCENT"] = 5;
    Promotions["START_DATE"] = QDateTime(QDate(2026, 3, 1), QTime(8, 0));
    Promotions["PERIOD_OF_PROMOTION"] = 10;
    Promotions.Post();
    EXPECT_EQ(Promotions["END_DATE"].AsDateTime(), QDateTime(QDate(2026, 3, 11), QTime(8, 0)));

    for (const auto& [Answer, Expected] : {std::pair{"No", OnShelf}, {"No", 2 * OnShelf}, {"Yes", OnShelf}}) {
        if (Stored() > 0) // those that came from the shelf's articles are gone again
            while (Article.Promotions.Count() > 1)
                Article.Promotions.Take(0);
        Answers.Do([&](TForm& Lookup) {
            Find<TGrid>(Lookup, "dgrRecords")->DataSet()->Locate("ID", ShelfID);
            Lookup.CloseWith(mrOk);
        });
        Answers.Click(Answer);
        Answers.Click("OK");
        Form.acPromoToShelf->Execute();
        EXPECT_EQ(Stored(), Expected) << Answer;
    }
}

TEST_F(ArticleWindow, GivesAShelfNoUnfinishedPromotionAndKeepsItsOwn)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    Article.SetSHELF_ID(There("SELECT MIN(SHELF_ID) FROM ARTICLE WHERE SHELF_ID <> "
                              "(SELECT SHELF_ID FROM ARTICLE WHERE ID = 1)")
                            .toInt()); // the article's stored shelf is another one
    TArticleNomDetailForm Form(Article);
    Form.show();
    TDataSet& Promotions = *Find<TGrid>(Form, "dgrPromotions")->DataSet();
    const int Before = Article.Promotions.Count();
    Form.acAddPromotion->Execute();
    Promotions["DISCOUNT_PERCENT"] = 5;
    Answers.Click("OK");
    Form.acPromoToShelf->Execute();
    EXPECT_EQ(Answers.Seen().last(), "Моля, въведете началната дата на промоцията!");

    Promotions["START_DATE"] = QDateTime(QDate(2026, 3, 1), QTime(8, 0));
    Answers.Do([](TForm& Lookup) { Lookup.CloseWith(mrOk); });
    for (const char* Answer : {"No", "OK"})
        Answers.Click(Answer);
    Form.acPromoToShelf->Execute();
    EXPECT_EQ(Article.Promotions.Count(), Before + 1);
}

TEST_F(ArticleWindow, AsksEachKindOfPromotionForItsDaysAndHours)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    Article.RepeatablePromotions.SetGiveRepeatablePromotion(true);
    for (const auto& [Type, HasDays, HasHours] :
         {std::tuple(rptWeekly, true, false), {rptDayly, false, true}, {rptMixed, true, true}}) {
        Article.RepeatablePromotions.SetRepeatablePromotionsType(Type);
        TArticleNomDetailForm Form(Article);
        EXPECT_EQ(Find<QWidget>(Form, "cbMonday")->isEnabled(), HasDays) << Type;
        EXPECT_EQ(Find<QWidget>(Form, "edRepeatableDiscount")->isEnabled(), HasHours) << Type;
    }
}

TEST_F(ArticleWindow, TakesThePromotionThatIsStillBeingEntered)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    TArticleNomDetailForm Form(Article);
    Form.show();
    TDataSet& Promotions = *Find<TGrid>(Form, "dgrPromotions")->DataSet();
    Form.acAddPromotion->Execute();
    Promotions["START_DATE"] = QDateTime(QDate(2026, 3, 1), QTime(8, 0));
    Answers.Click("OK");
    Form.acOK->Execute();
    EXPECT_TRUE(Form.isVisible()) << "no discount";
    Promotions["DISCOUNT_PERCENT"] = 5;
    Form.acOK->Execute();
    EXPECT_EQ(Form.ModalResult(), mrOk);
}

TEST_F(ArticleWindow, OpensAgainWhenTheArticleCouldNotBeStored)
{
    LeaveInLots(3, "ID = (SELECT MIN(ID) FROM DELIVERY_ITEM WHERE ARTICLEID = 1)");
    TArticleNomForm List;
    List.show();
    Find<TGrid>(List, "dgrArticles")->DataSet()->Locate("ID", 1);
    Answers.Do([this](TForm& Form) {
        EnterText(Find<QWidget>(Form, "edCyrName"), "Ново име");
        Answers.Do([](TForm& Measures) {
            TDataSet& Rows = *Find<TGrid>(Measures, "dgrMeasures")->DataSet();
            Rows.Last();
            Rows.Edit();
            Rows["FACTOR"] = 10; // the three tablets that are left would be one and a half
            Rows.Post();
            Measures.findChild<TAction*>("acOK")->Execute();
        });
        Form.findChild<TAction*>("acMeasures")->Execute();
        Answers.Click("OK");
        Answers.Do([this](TForm& Again) {
            EXPECT_EQ(Find<QLineEdit>(Again, "edCyrName")->text(), "Ново име");
            Answers.Click("Yes"); // gives up the change, which isn't stored yet
            Again.CloseWith(mrCancel);
        });
        Form.findChild<TAction*>("acOK")->Execute();
    });
    List.acEdit->Execute();
    EXPECT_NE(GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = 1"), "Ново име");
}

TEST_F(ArticleWindow, TakesLotsToANewShelfWhenAsked)
{
    const auto OnShelf = [] {
        return GetQueryValue("SELECT COUNT(*) FROM DELIVERY_ITEM WHERE ARTICLEID = 1 AND SHELF_ID = 9")
            .toInt();
    };
    for (const char* Answer : {"No", "Yes"}) {
        TArticle Article;
        ASSERT_TRUE(Article.Load(1));
        Article.SetSHELF_ID(8);
        const int Producer = Article.PRODUCER_ID();
        Answers.Do([&](TForm& Form) {
            Article.SetSHELF_ID(9);
            Article.SetPRODUCER_ID(99999); // another user has deleted this producer
            Form.findChild<TAction*>("acOK")->Execute();
        });
        Answers.Click(Answer);
        Answers.Click("OK");          // the database has refused it
        Answers.Do([&](TForm& Form) { // the window opens again, and the earlier answer still holds
            EXPECT_EQ(OnShelf(), 0);
            Article.SetPRODUCER_ID(Producer);
            Form.findChild<TAction*>("acOK")->Execute();
        });
        EXPECT_TRUE(Article.Edit());
        EXPECT_EQ(OnShelf() > 0, QString(Answer) == "Yes");
    }
}
