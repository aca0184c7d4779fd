#include "Src/counter/document/SaleDocument.h"

#include "Platform/values/Format.h"
#include "Src/counter/document/InvoiceTotals.h"

bool TSaleDocument::HasZeroVATItems() const
{
    return IsTaxed() &&
           std::ranges::any_of(TaxedAmounts(*this), [](const TTaxedAmount& Each) { return Each.VAT == 0; });
}

bool TSaleDocument::HasTaxedItems() const
{
    return std::ranges::any_of(TaxedAmounts(*this), [](const TTaxedAmount& Each) { return Each.VAT > 0; });
}

bool TSaleDocument::HasCardItems(TCardProgramme Programme) const
{
    return std::ranges::any_of(Lines(), [=](const TSaleLine* Line) { return Line->IsCardItem(Programme); });
}

Currency TSaleDocument::TotalCardDiscountSum(TCardProgramme Programme) const
{
    Currency Sum;
    for (const TSaleLine* Line : Lines())
        if (Line->IsCardItem(Programme))
            Sum += Line->TotalCardDiscountSum();
    return Sum;
}

TSaleLine* TSaleDocument::FindCardItemWithPartialPacks(TCardProgramme Programme) const
{
    TSaleLine* Found = nullptr;
    for (TSaleLine* Line : Lines())
        if (Line->IsCardItem(Programme) && Line->HasPartialPacks())
            Found = Line;
    return Found;
}

bool TSaleDocument::HasEMVSItems() const
{
    return std::ranges::any_of(Lines(), [](const TSaleLine* Line) { return Line->Article.EMVS_PRODUCT(); });
}

bool TSaleDocument::HasFailedEMVSPacks() const
{
    return std::ranges::any_of(Lines(), [](const TSaleLine* Line) {
        return Line->Article.EMVS_PRODUCT() && Line->EMVSInfo.HasFailedPacks();
    });
}

// A line of text for each article to which the predicate applies.
static QString NameArticles(const QList<TSaleLine*>& Lines, const std::function<bool(const TArticle&)>& Holds)
{
    QString Text;
    for (const TSaleLine* Line : Lines)
        if (Holds(Line->Article))
            Text +=
                Format("Код на стока: %d Наименование: %s\n", {Line->Article.ID(), Line->Article.CYR_NAME()});
    return Text;
}

QString TSaleDocument::InventorisedArticlesMessage() const
{
    const TDeliveryKind Store = Traits().Store();
    const QString Articles = NameArticles(
        Lines(), [Store](const TArticle& Article) { return Article.IsBlockedByInventory(Store); });
    return Articles.isEmpty() ? Articles : "Съществуват стоки в режим на инвентаризация!\n\n" + Articles;
}

QString TSaleDocument::CentrallyLockedArticlesMessage() const
{
    const QString Articles = NameArticles(Lines(), &TArticle::IsCentralLocked);
    if (Articles.isEmpty())
        return {};
    return "Съществуват стоки, които са заключени на централно ниво!\n\n" + Articles +
           "Всякакви манипулации върху тях са забранени.";
}
