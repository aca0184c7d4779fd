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
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/labels/BarcodePrinter.h"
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

// The article's row in the price list; no row when it isn't in stock.
std::unique_ptr<TQuery> FindListed(const TArticle& Article)
{
    return OpenQuery(
        R"(
        SELECT SP.ARTICLE_CYR_NAME, SP.SALE_PRICE_PROMO, SP.PROMO_START_DATE, SP.PROMO_END_DATE, SP.SALE_PRICE
        FROM SP_SPR_CENORAZPIS_WITH_PROMO(1, NULL, CURRENT_TIMESTAMP, :ID) SP)",
        {{"ID", Article.ID()}});
}

void FillTexts(TArticleLabelPrintForm& Label, const TArticle& Article)
{
    const auto Listed = FindListed(Article);
    const bool IsListed = !Listed->IsEmpty();
    Label.Code = QString::number(Article.ID());
    Label.Name = IsListed ? Listed->Field(0).AsString() : Article.CYR_NAME();
    Label.Price = Format(
        "%.2m", {IsListed ? SalePriceAt(N18Now(), Article, Listed->Field(4).AsCurrency()) : Currency()});
    if (!IsListed || Listed->Field(2).IsNull())
        return;
    QString Promo = "Промо: " + FormatDateTime("dd.mm.yyyy", Listed->Field(2).AsDate());
    if (!Listed->Field(3).IsNull())
        Promo += " до " + FormatDateTime("dd.mm.yyyy", Listed->Field(3).AsDate());
    Label.PromoText = Promo;
}

// Prints on the printer for barcode labels. When the article has no barcode, its number is printed as one.
void PrintBarcodeLabel(const TArticle& Article)
{
    const auto Listed = FindListed(Article);
    if (Listed->IsEmpty())
        throw EError("Стоката няма наличност, затова няма и цена за етикета.");
    const Currency Price = UsualSalePrice(Article, Listed->Field(4).AsCurrency());
    const Currency Promotion = SalePriceAt(N18Now(), Article, Price);
    const QString Barcode = Article.BARCODE1().isEmpty() ? Article.BARCODE2() : Article.BARCODE1();
    TBarcodePrinter Printer;
    Printer.Add({.Name = Article.CYR_NAME(),
                 .Barcode = Barcode.isEmpty() ? QString::number(Article.ID()) : Barcode,
                 .Price = Price,
                 .PromotionPrice = Promotion < Price ? Promotion : Currency(),
                 .ArticleNo = Article.ID()});
    Printer.Print();
}

} // namespace

void PrintArticleLabel(const TArticle& Article)
{
    if (!HasLabelTool("CustomReport"))
        return PrintBarcodeLabel(Article);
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
    Printing.WaitMessage = "Отпечатване на етикета...";
    Printing.CancelText = "&Не чакай";
    Printing.SetAllowCancel(true);
    Printing.Execute();
}
