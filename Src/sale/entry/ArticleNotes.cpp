#include "Src/sale/entry/ArticleNotes.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QLabel>
#include <QVBoxLayout>

namespace {

QString InformationNote(const TArticle& Article)
{
    if (!Article.SHOW_ADDITIONAL_INFO_IN_DIRECT_SALE() || Article.ADDITIONAL_INFO().isEmpty())
        return {};
    return "Допълнителна инф. за стоката: " + Article.CYR_NAME() + "\r\n\r\n" + Article.ADDITIONAL_INFO();
}

QString PromotionNote(const TArticle& Article, const QDateTime& SaleDate)
{
    if (!AppOptions->AdvancedOptions()->ShowPopUpFrameIfArticleHasActivePromotionInDirectSale())
        return {};
    const std::optional<TPromotionTerms> Terms = Article.GetPromotionForDate(SaleDate);
    if (!Terms || (Terms->DiscountPercent == 0 && Terms->SalePrice.IsZero()))
        return {};
    if (Terms->DiscountPercent <= 0)
        return Format("За стоката: \"%s\" има пром. цена: %.2f лв.", {Article.CYR_NAME(), Terms->SalePrice});
    return Format("За стоката: \"%s\" има активна промоция: Отстъпка %.2f",
                  {Article.CYR_NAME(), Terms->DiscountPercent}) +
           " %" + (Terms->SalePrice > 0 ? Format(" и пром. цена: %.2f лв.", {Terms->SalePrice}) : QString());
}

QString ProducerBonusNote(const TArticle& Article, const QDateTime& SaleDate)
{
    if (!GeneralOptions->ShowBonusInfoPopupInFreeSale())
        return {};
    const QVariantList Bonus = GetQueryValue(R"(SELECT AMOUNT, TARGET_PACK_QUANTITY
                                                FROM ARTICLE_PRODUCER_PROMO
                                                WHERE ARTICLE_ID = :ID AND :ON_DAY BETWEEN START_DATE AND END_DATE
                                                  AND AMOUNT >= 0.01 AND TARGET_PACK_QUANTITY >= 0.01)",
                                             {{"ID", Article.ID()}, {"ON_DAY", SaleDate}})
                                   .toList();
    if (Bonus.isEmpty())
        return {};
    return Format("За всяка продадена опаковка от \"%s\" ще получите бонус в размер на %.2f лв.!\r\n"
                  "За стоката има указан таргет - %.2f опак.",
                  {Article.CYR_NAME(), Bonus[0], Bonus[1]});
}

QString ExpiringLotNote(const TSaleItem& Line)
{
    const TDeliverySale* Part = FindExpiringPart(Line);
    if (!Part || !AppOptions->AdvancedOptions()->ShowMonthlyExpiringParcelsWarningInDirectSales())
        return {};
    return Format(
        "Партидата с номер \"%s\" при доставка на стока \"%s\" е с изтичащ срок на годност или вече "
        "е изтекъл!",
        {Part->ParcelNo, Line.Article.CYR_NAME()});
}

QString IgnoredDiscountNote(const TSaleItem& Line)
{
    const TAppGeneralOptions& Options = *GeneralOptions;
    if (!Options.ShowIgnoringSaleDiscountPopUpFrame() || !Line.Sale().IsNew() ||
        !Line.IsSaleDiscountIgnored())
        return {};
    return Format(
        "По позицията \"%s\" не може да бъде зададена отстъпка, тъй като не се разрешава отстъпка по "
        "позиция, чието прод. кол.\r\nе по-малко от \"%g Опак.\" и часът на продажбата не е в "
        "интервала \"%s - %s\"!",
        {Line.Article.CYR_NAME().trimmed(), Options.SoldQuantityLimitForIgnoringSaleDiscount(),
         Options.IgnoringSaleDiscountBeforeTime().toString("hh:mm:ss"),
         Options.IgnoringSaleDiscountAfterTime().toString("hh:mm:ss")});
}

} // namespace

TArticleNotes::TArticleNotes()
{
    auto* Lines = new QVBoxLayout(this);
    Lines->setContentsMargins({});
    Lines->setSpacing(2);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum);
}

void TArticleNotes::Note(EKind Kind, const QString& Text)
{
    QLabel*& Label = FNotes[Kind];
    if (!Label) {
        Label = new QLabel;
        Label->setWordWrap(true);
        Label->setMargin(fontMetrics().height() / 3);
        Label->setMaximumHeight(8 * fontMetrics().height());
        Label->setAlignment(Qt::AlignTop);
        Label->setAutoFillBackground(true);
        QPalette Colours = palette();
        Colours.setColor(QPalette::Window,
                         Kind == ExpiringLot ? LineMarkColour : ToQColor(AppOptions->PopUpFrameColor()));
        Colours.setColor(QPalette::WindowText, Qt::black);
        Label->setPalette(Colours);
        layout()->addWidget(Label);
    }
    Label->setText(Text);
    Label->setToolTip(Text);
    Label->setVisible(!Text.isEmpty());
}

void TArticleNotes::ShowArticle(const TArticle& Article, const QDateTime& SaleDate)
{
    Note(Information, InformationNote(Article));
    Note(Promotion, PromotionNote(Article, SaleDate));
    Note(ProducerBonus, ProducerBonusNote(Article, SaleDate));
}

void TArticleNotes::CloseArticle()
{
    for (const EKind Kind : {Information, Promotion, ProducerBonus, DiscountLimit})
        Note(Kind, {});
}

void TArticleNotes::ShowLine(const TSaleItem* Line)
{
    Note(ExpiringLot, Line ? ExpiringLotNote(*Line) : QString());
    Note(IgnoredDiscount, Line ? IgnoredDiscountNote(*Line) : QString());
}

const TDeliverySale* FindExpiringPart(const TSaleItem& Line)
{
    const QDate Limit = N18Date().addDays(30);
    for (const TDeliverySale& Part : Line.DeliverySales)
        if (Part.ExpiryDate.isValid() && Part.ExpiryDate < Limit)
            return &Part;
    return nullptr;
}
