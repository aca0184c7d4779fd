#include "Src/nomenclatures/labels/ArticleLabel.h"

#include "Library/dialogs/DVDialog.h"
#include "Library/files/Folders.h"
#include "Library/processes/DVExec.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/labels/LabelTool.h"

#include <QFile>

namespace {

class TArticleLabelPrintForm : public TDVDialog {
public:
    TArticleLabelPrintForm() : TDVDialog("Данни за печат на етикет") {}

    PARAMETER(QString, Code, "Код :");
    PARAMETER(QString, Name, "Наименование :");
    PARAMETER(QString, Price, "Цена :");
    PARAMETER(QString, PromoText, "Промо текст :");
};

// From the price list, when the article is in stock.
void FillTexts(TArticleLabelPrintForm& Label, const TArticle& Article)
{
    const auto Listed = OpenQuery(
        R"(
        SELECT SP.ARTICLE_CYR_NAME, SP.SALE_PRICE_PROMO, SP.PROMO_START_DATE, SP.PROMO_END_DATE
        FROM SP_SPR_CENORAZPIS_WITH_PROMO(1, NULL, CURRENT_TIMESTAMP, :ID) SP)",
        {{"ID", Article.ID()}});
    const bool IsListed = !Listed->IsEmpty();
    Label.Code = QString::number(Article.ID());
    Label.Name = IsListed ? Listed->Field(0).AsString() : Article.CYR_NAME();
    Label.Price = Format("%.2m", {IsListed ? Listed->Field(1).AsCurrency() : Currency()});
    if (!IsListed || Listed->Field(2).IsNull())
        return;
    QString Promo = "Промо: " + FormatDateTime("dd.mm.yyyy", Listed->Field(2).AsDate());
    if (!Listed->Field(3).IsNull())
        Promo += " до " + FormatDateTime("dd.mm.yyyy", Listed->Field(3).AsDate());
    Label.PromoText = Promo;
}

} // namespace

void PrintArticleLabel(const TArticle& Article)
{
    const QString Program = FindLabelTool("CustomReport");
    TArticleLabelPrintForm Label;
    FillTexts(Label, Article);
    if (!Label.Execute())
        return;

    QFile File(GetTempFolder() + "art_label_" + N18Now().toString("ddMMyyyyHHmmss") + ".txt");
    const QString Line =
        QStringList{Label.Price, Label.Name, Label.Code, Label.PromoText, ""}.join("[;]") + "\r\n";
    if (!File.open(QIODevice::WriteOnly) || File.write(ToWin1251(Line)) < 0)
        throw EError(QString("Файлът „%1“ не може да бъде записан.").arg(File.fileName()));
    File.close();

    TDVExec Printing;
    Printing.ProgName = Program;
    Printing.ProgParams = '"' + File.fileName() + '"';
    Printing.Wait = true;
    Printing.Execute();
}
