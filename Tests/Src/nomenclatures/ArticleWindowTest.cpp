#include "Platform/data/DataSet.h"
#include "Src/core/DatabaseRoutines.h"
#include "Src/core/Session.h"
#include "Src/nomenclatures/ArticleBarcodes.h"
#include "Src/nomenclatures/ArticleNomDetailForm.h"
#include "Src/nomenclatures/ArticleNomMeasureForm.h"
#include "Src/nomenclatures/ArticleOptions.h"
#include "Src/nomenclatures/ArticlesForm.h"
#include "Src/nomenclatures/ArticleSupplierCodesEditDlgForm.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"

#include <QTest>

namespace {

// Presses keys as a user does: they go to whatever has the focus in the window.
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

class ArticleWindow : public TPharmacyTest {
protected:
    ArticleWindow() { LogIn("Мария Петрова"); }

    static void LogIn(const QString& Name)
    {
        SetCurrentUser(GetQueryValue("SELECT ID FROM APP_USER WHERE NAME = :NAME", {{"NAME", Name}}).toInt());
    }

    // Which of the article's properties the user can change in this window.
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

TArticleMeasures Pack(std::initializer_list<std::pair<int, int>> NamesAndFactors)
{
    TArticleMeasures Measures;
    for (const auto& [NameID, Factor] : NamesAndFactors)
        Measures.push_back({-1, NameID, Factor});
    return Measures;
}

} // namespace

TEST_F(ArticleWindow, TakesANewArticleByKeyboard)
{
    TArticlesForm List;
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

TEST_F(ArticleWindow, LetsAUserWithoutRightsChangeWhatTheOptionsLeaveOpen)
{
    LogIn("Стефан Колев");
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    {
        TArticleNomDetailForm Form(Article);
        Form.acOK->Renew();
        EXPECT_EQ(Changeable(Form), QStringList());
        EXPECT_FALSE(Form.acOK->isEnabled());
    }
    UnlockArticlePropsWhenUserHasNoRights.Write(true);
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
    Answers.Click("No");
    Form.acOK->Execute();
    EXPECT_TRUE(Form.isVisible()) << "there is stock of it";
    Answers.Click("Yes");
    Form.acOK->Execute();
    EXPECT_EQ(Form.ModalResult(), mrOk);
}

TEST_F(ArticleWindow, MakesFreeBarcodes)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(5));
    TArticleNomDetailForm Form(Article);
    Form.show();
    Form.acGenerateBarcode1->Execute();
    EXPECT_EQ(Article.BARCODE1(), "00000055");
    Change("UPDATE ARTICLE SET BARCODE2 = '00000055' WHERE ID = 6");
    Form.acGenerateBarcode2->Execute();
    EXPECT_TRUE(Article.BARCODE2().startsWith("0001005")) << qPrintable(Article.BARCODE2());
}

TEST_F(ArticleWindow, KeepsMeasuresThatWork)
{
    const struct {
        TArticleMeasures Measures;
        const char* Refusal;
    } Cases[] = {{Pack({{1, 1}, {3, 3}, {2, 30}}), ""},
                 {{}, "Всяка стока"},
                 {Pack({{1, 1}, {1, 2}}), "се повтаря"},
                 {Pack({{1, 1}, {2, 0}}), "по-малко от 1"},
                 {Pack({{1, 1}, {2, 1}}), "съвпада"},
                 {Pack({{1, 2}, {2, 4}}), "с количество 1"},
                 {Pack({{1, 1}, {3, 2}, {2, 15}}), "не се делят"}};
    for (const auto& Case : Cases) {
        QString Refusal;
        try {
            CheckMeasures(Case.Measures);
        } catch (const EError& Error) {
            Refusal = Error.Message();
        }
        EXPECT_TRUE(Refusal.contains(Case.Refusal) && Refusal.isEmpty() == !*Case.Refusal) << qPrintable(Refusal);
    }

    TArticle Article;
    ASSERT_TRUE(Article.Load(1)); // 20 tablets, with stock
    const TArticleMeasures Old = Article.Measures();
    const auto ConfirmFactor = [&](int Factor) {
        TArticleNomMeasureForm Form(Article, true);
        Form.show();
        TDataSet& Rows = *Find<TGrid>(Form, "dgrMeasures")->DataSet();
        Rows.Last();
        Rows.Delete(); // and entered again
        Rows.Append();
        Rows["MEASURE_NAME_ID"] = Old.back().MeasureNameID;
        Rows["FACTOR"] = Factor;
        Rows.Post();
        Form.acOK->Execute();
        return Form.ModalResult() == mrOk;
    };
    Answers.Click("OK");
    EXPECT_FALSE(ConfirmFactor(30));
    EXPECT_EQ(
        Answers.Seen().last(),
        "Новото количество в опаковка (30) на атомарната мярка не се дели целочислено на старото (20)!");
    EXPECT_EQ(Article.Measures(), Old);
    EXPECT_TRUE(ConfirmFactor(40));
    EXPECT_EQ(Article.AtomicMeasureID(), Old.back().ID) << "documents name it";
}

TEST_F(ArticleWindow, KeepsOneCodePerSupplier)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    const auto Stored = [] {
        return GetQueryValue("SELECT COUNT(*) FROM SUPPLIER_CODE WHERE ARTICLE_ID = 1").toInt();
    };
    const int Before = Stored();
    TArticleSupplierCodesEditDlgForm Form(Article, true);
    Form.show();
    TDataSet& Codes = *Find<TGrid>(Form, "dgrSupplierCodes")->DataSet();
    const QVariant Taken = GetQueryValue(
        "SELECT FIRST 1 SUPPLIER_CODE FROM SUPPLIER_CODE WHERE ARTICLE_ID = 2 AND SUPPLIER_ID = 2");
    ASSERT_FALSE(Taken.isNull());
    const struct {
        QVariant Supplier, Code;
        bool IsTaken;
    } Cases[] = {{{}, "X1", false}, {4, "", false}, {2, "X1", false}, {4, "X1", true}};
    for (const auto& Case : Cases) {
        Codes.Append();
        Codes["SUPPLIER_ID"] = Case.Supplier;
        Codes["SUPPLIER_CODE"] = Case.Code;
        if (Case.IsTaken) {
            Codes.Post();
        } else {
            EXPECT_THROW(Codes.Post(), EError);
            Codes.Cancel();
        }
    }
    EXPECT_EQ(Codes["STICKER"].AsString(), "LV");
    EXPECT_EQ(Stored(), Before + 1);
    Codes.First();
    Codes.Edit();
    Codes["SUPPLIER_CODE"] = Taken;
    EXPECT_THROW(Codes.Post(), EError) << "another article has it";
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
    EXPECT_THROW(Promotions.Post(), EError) << "neither discount nor start";
    Promotions["DISCOUNT_PERCENT"] = 5;
    Promotions["START_DATE"] = QDateTime(QDate(2026, 3, 1), QTime(8, 0));
    Promotions["PERIOD_OF_PROMOTION"] = 10;
    Promotions.Post();
    EXPECT_EQ(Promotions["END_DATE"].AsDateTime(), QDateTime(QDate(2026, 3, 11), QTime(8, 0)));

    for (const auto& [Answer, Expected] : {std::pair{"No", OnShelf}, {"No", 2 * OnShelf}, {"Yes", OnShelf}}) {
        if (Stored() > 0) // those of this article have come back from its shelf
            while (Article.Promotions.Count() > 1)
                Article.Promotions.Take(0);
        Answers.Do([&](TForm& Lookup) {
            Find<TGrid>(Lookup, "dgrRecords")->DataSet()->Locate("ID", ShelfID);
            Lookup.CloseWith(mrOk);
        });
        Answers.Click("Yes");
        Answers.Click(Answer);
        Answers.Click("OK");
        Form.acPromoToShelf->Execute();
        EXPECT_EQ(Stored(), Expected) << Answer;
    }
}
