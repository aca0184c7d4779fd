#include "Platform/data/DataSet.h"
#include "Src/nomenclatures/article-windows/ArticleAdditionalBarcodesForm.h"
#include "Src/nomenclatures/article-windows/ArticleNomMeasureForm.h"
#include "Src/nomenclatures/article-windows/ArticleSupplierCodesEditDlgForm.h"
#include "Src/nomenclatures/article-windows/SupplierAutoDelMeasureForm.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Tests/Support/OpenPharmacy.h"

// Parts of an article that have their own windows.
using ArticleParts = TOpenPharmacyTest;

namespace {

TArticleMeasures Pack(std::initializer_list<std::pair<int, int>> NamesAndFactors)
{
    TArticleMeasures Measures;
    for (const auto& [NameID, Factor] : NamesAndFactors)
        Measures.push_back({-1, NameID, Factor});
    return Measures;
}

} // namespace

TEST_F(ArticleParts, MeasuresFitEachOtherAndTheStock)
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
        EXPECT_TRUE(Refusal.contains(Case.Refusal) && Refusal.isEmpty() == !*Case.Refusal)
            << qPrintable(Refusal);
    }

    TArticle Article;
    ASSERT_TRUE(Article.Load(1)); // 20 tablets in a pack, in stock
    const TArticleMeasures Old = Article.Measures();
    const auto ConfirmFactor = [&](int Factor) {
        TArticleNomMeasureForm Form(Article, true);
        Form.show();
        TDataSet& Rows = *Find<TGrid>(Form, "dgrMeasures")->DataSet();
        Rows.Last();
        Rows.Delete(); // the row is entered again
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

TEST_F(ArticleParts, EachSupplierHasOneCode)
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
    EXPECT_REFUSAL(Codes.Post(), "Вече има такъв код на съответствие") << "another article has it";
    Codes["SUPPLIER_CODE"] = "X2";
    Form.acClose->Execute(); // the row is still being edited
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM SUPPLIER_CODE WHERE SUPPLIER_CODE = 'X2'").toInt(), 1);
}

TEST_F(ArticleParts, MeasuresOfSuppliersWaitForConfirmation)
{
    TArticle Article;
    ASSERT_TRUE(Article.Load(1));
    const auto Choose = [&](TSupplierAutoDelMeasureForm& Form, int SupplierID, bool IsTaken) {
        Answers.Do([=](TForm& Entry) {
            auto* Supplier = Find<QComboBox>(Entry, "cbxSupplier");
            Supplier->setCurrentIndex(Supplier->findData(SupplierID));
            Entry.findChild<TAction*>("acConfirm")->Execute();
            if (IsTaken)
                Entry.CloseWith(mrCancel);
        });
        if (IsTaken)
            Answers.Click("OK");
        Form.acAdd->Execute();
    };
    for (const bool Confirmed : {false, true}) {
        TSupplierAutoDelMeasureForm Form(Article);
        Form.show();
        Choose(Form, 3, false);
        Choose(Form, 3, true);
        (Confirmed ? Form.acOK : Form.acCancel)->Execute();
        EXPECT_EQ(Article.SupplierAutoDeliveryMeasures().size(), Confirmed ? 1 : 0);
    }
}

TEST_F(ArticleParts, BarcodesAreScannedAndHaveOneOwner)
{
    ExtractGS1ProductCode = [](const QString& Scanned) {
        return Scanned.startsWith("01") && Scanned.size() > 20 ? Scanned.mid(2, 14) : QString();
    };
    const auto Scan = [this](const QString& Code) {
        Answers.Do([=](TForm& Input) {
            Find<QLineEdit>(Input, "edValue")->setText(Code);
            Input.findChild<TAction*>("acConfirm")->Execute();
        });
    };
    EXPECT_FALSE(TArticleAdditionalBarcodesForm(1, false).acAdd->isEnabled());
    TArticleAdditionalBarcodesForm Form(1, true);
    Form.show();
    Scan("01038000123456781726010010A7");
    Form.acAdd->Execute();
    EXPECT_EQ(FindArticleIDByBarcode("03800012345678"), 1);
    for (const int Owner : {1, 2}) {
        const QString Taken =
            GetQueryValue("SELECT BARCODE1 FROM ARTICLE WHERE ID = :ID", {{"ID", Owner}}).toString();
        Scan(Taken);
        Answers.Click("OK");
        Form.acAdd->Execute();
        EXPECT_TRUE(Answers.Seen().last().endsWith("като основен баркод 1!"));
    }
    Answers.Click("Yes");
    Form.acDelete->Execute();
    EXPECT_EQ(FindArticleIDByBarcode("03800012345678"), -1);
    ExtractGS1ProductCode = {};
}
