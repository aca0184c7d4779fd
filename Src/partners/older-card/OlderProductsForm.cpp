#include "Src/partners/older-card/OlderProductsForm.h"

#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/partners/older-card/OlderProducts.h"
#include "Src/partners/Partners.h"
#include "Src/settings/AppGeneralOptions.h"

TOlderProductsForm::TOlderProductsForm(QWidget* Owner) : TListForm("Номенклатура на стоки - Pfizer", Owner)
{
    setObjectName("ArticlePfizerNomForm");
    acAdd->setText("Нова &стока");
    acEdit->setText("&Връзка");
    acDelete->setVisible(false);
    acDelete->OnUpdate = [this] { acDelete->setEnabled(false); };
    acAdd->OnUpdate = [this] {
        acAdd->setEnabled(!Records().IsEmpty() && Records()["AARTICLE_ID"].IsNull());
    };
    acRefreshProducts->OnUpdate = [this] {
        acRefreshProducts->setEnabled(GeneralOptions->HasPfizerContract());
    };
    acShowDiscounts->OnUpdate = acSendReport->OnUpdate = [] {};
    dgrProducts->OnCell = [](TGridCell& Cell) {
        if (Cell["AARTICLE_ID"].isNull())
            Cell.Background = {255, 170, 170};
    };
    List(dgrProducts, "SELECT P.*, ROW_NUMBER() OVER (ORDER BY PRODUCT_CODE) ID FROM SP_VIEW_PFIZER_NOM P",
         "PRODUCT_CODE", {acRefreshProducts, acShowDiscounts, acSendReport});
}

int TOlderProductsForm::EditRecord(int ID)
{
    const QString Code = Records()["PRODUCT_CODE"].AsString();
    if (ID < 0) {
        TArticle Article;
        Article.SetANAME(Records()["PRODUCT_DESCRIPTION"].AsString().left(100));
        Article.SetCYR_NAME(Article.ANAME());
        Article.SetBARCODE1(Code);
        if (!Article.AddNew())
            return 0;
    } else {
        int Article = Records()["AARTICLE_ID"].IsNull() ? -1 : Records()["AARTICLE_ID"].AsInteger();
        if (!SelectArticle(Article) || !LinkOlderProduct(Code, Article))
            return 0;
    }
    Records().Refresh();
    return 0;
}

void TOlderProductsForm::acRefreshProductsExecute()
{
    UpdateOlderProducts(true);
    Records().Refresh();
}

void TOlderProductsForm::acShowDiscountsExecute()
{
    QDate First = N18Date().addDays(1 - N18Date().day()), Last = N18Date();
    if (SelectDatePeriod(First, Last))
        ShowInfo(
            Format("Дължими отстъпки за периода от %s до %s: %.2f лв.",
                   {First.toString("dd.MM.yyyy"), Last.toString("dd.MM.yyyy"), OlderDiscounts(First, Last)}));
}

void TOlderProductsForm::acSendReportExecute()
{
    QDate First = N18Date().addDays(1 - N18Date().day()), Last = N18Date();
    if (!SelectDatePeriod(First, Last))
        return;
    ReportOlderDiscounts(First.startOfDay(), Last.endOfDay()); // the server keeps for which days it has one
    ShowInfo("Данните са изпратени успешно!");
}

TForm* NewOlderPfizerProductsForm()
{
    return new TOlderProductsForm;
}

void TestOlderPfizerUpdate()
{
    UpdateOlderProducts(false);
}

void TestOlderPfizerReport()
{
    const QDateTime Now = N18Now();
    ReportOlderDiscounts(Now, Now);
}
