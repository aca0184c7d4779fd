// The pages for reading: the drug reference with substitutes and last prices, and the fund's limits by age.

#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"

#include "Library/texts/Texts.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"

#include <QGuiApplication>

void TArticleNomDetailForm::acAddSubstExecute()
{
    int ID = -1;
    if (!SelectArticle(ID))
        return;
    FArticle.GetSubstitudes().AddArticle(ID);
    dgrSubstitudes->DataSet()->Refresh();
    dgrSubstitudes->DataSet()->Locate("ArticleID", ID);
}

void TArticleNomDetailForm::acDeleteSubstExecute()
{
    FArticle.GetSubstitudes().Remove((*dgrSubstitudes->DataSet())["ArticleID"].AsInteger());
    dgrSubstitudes->DataSet()->Refresh();
}

// Opens the medicine whose name is selected in the description.
void TArticleNomDetailForm::acHyperJumpExecute()
{
    const QString Name = memDescription->textCursor().selectedText().trimmed();
    const auto Found = OpenQuery(SelectArticles + QString("WHERE A.%1 CONTAINING :NAME ORDER BY A.ID")
                                                      .arg(ContainsCyrillic(Name) ? "CYR_NAME" : "NAME"),
                                 {{"NAME", Name}});
    if (Found->IsEmpty())
        throw EError("Търсеното от вас лекарство не бе намерено!");
    TArticle Article;
    Article.LoadFromDataSet(*Found);
    Article.Edit();
}

void TArticleNomDetailForm::acSPFixDenormFieldsExecute()
{
    // With all three keys held, support can look at an article that was sent as a file.
    constexpr auto AllThree = Qt::ControlModifier | Qt::ShiftModifier | Qt::AltModifier;
    if ((QGuiApplication::keyboardModifiers() & AllThree) == AllThree) {
        const QString Path = AskOpenFile("Данни за стока", {}, {"Файл с данни за стока (*.AID *.AUD)"});
        if (Path.isEmpty())
            return;
        TArticle Sent;
        Sent.LoadFromFile(Path);
        TArticleNomDetailForm(Sent).Execute();
        return;
    }
    ChangeDatabase({lkSales, lkStock, lkIssueDocuments, lkArticles}, [this] {
        OpenQuery("SELECT * FROM SP_FIX_SINGLE_ART_QUANT_LEFT(:ID)", {{"ID", FArticle.ID()}})
            ->RowCount(); // reading the rows runs the procedure
        ExecStoredProc("SP_FIX_SINGLE_ART_DENORM_VALUES", {{"AARTICLE_ID", FArticle.ID()}});
    });
    ShowInfo(QString("Денормализираните стойности за позицията '%1' \r\nса преизчислени успешно!")
                 .arg(FArticle.CYR_NAME()));
}

void TArticleNomDetailForm::ShowLastPrices()
{
    FLastPrices.Open();
    const TDeliveryPrices Fund = GetArticleLastDeliveryPrices(FArticle.ID(), dkNZOK);
    const TDeliveryPrices Free = GetArticleLastDeliveryPrices(FArticle.ID(), dkFreeSale);
    const bool HasFundPrice = Fund.SalePrice > 0;
    const Currency FundSale = HasFundPrice ? Fund.SalePrice : FArticle.MAX_PRICE();
    FLastPrices.AppendRow({HasFundPrice ? "НЗОК" : "НЗОК (макс. цена)", Fund.SupplierUnitPrice, FundSale,
                           FundSale - FArticle.REINBURSEMENT()});
    FLastPrices.AppendRow({"Своб. продажби", Free.SupplierUnitPrice, Free.SalePrice, Free.SalePrice});
    FLastPrices.First();
    dgrLastPrices->SetDataSet(&FLastPrices);
}

void TArticleNomDetailForm::ShowAgeRestrictions()
{
    FAges.Open();
    dgrAgeRestrictions->SetDataSet(&FAges);
    if (!FArticle.HasNZOKData())
        return;
    const QVariant PeriodStart = GetQueryValue("SELECT START_DATE FROM NHIF_PERIOD WHERE ID = :ID",
                                               {{"ID", FArticle.NHIF_PERIOD_ID()}});
    const auto Ages =
        OpenQuery("SELECT * FROM SP_GET_DRUG_DIS_AGE_HIST(:DOC_DATE, :NZOK_CODE) SP ORDER BY SP.MKB",
                  {{"DOC_DATE", PeriodStart.isNull() ? N18Date() : PeriodStart.toDate()},
                   {"NZOK_CODE", FArticle.NZOK_CODE()}});
    for (; !Ages->IsEof(); Ages->Next()) // the ages are stored in months
        FAges.AppendRow({(*Ages)["MKB"].Value(), (*Ages)["MIN_AGE"].AsInteger() / 12.0,
                         (*Ages)["MAX_AGE"].AsInteger() / 12.0});
    FAges.First();
}
