#include "Src/documents/VATGroups.h"

#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/settings/AppGeneralOptions.h"

void TTwoColumnsDataContainer::Add(const QString& Label, const QString& Value)
{
    Left << Label;
    Right << Value;
}

QStringList TTwoColumnsDataContainer::GetLines(const QString& Separator) const
{
    QStringList Lines;
    for (qsizetype Row = 0; Row < Left.size(); ++Row)
        Lines << Left[Row] + Separator + Right[Row];
    return Lines;
}

TInvoiceTotalsVATGroupInfo& TInvoiceTotalsVATGroupsInfo::GroupOf(double Rate)
{
    for (auto& Group : FGroups)
        if (std::abs(Group.VATRate - Rate) < 0.001)
            return Group;
    FGroups.emplace_back().VATRate = Rate;
    return FGroups.back();
}

void TInvoiceTotalsVATGroupsInfo::InitFromVATLevels()
{
    for (const TVATLevel& Level : GeneralOptions->VATLevels)
        GroupOf(Level.VAT());
}

void TInvoiceTotalsVATGroupsInfo::AddAmounts(Currency Total, Currency VATAmount, Currency TaxBase,
                                             double Rate)
{
    auto& Group = GroupOf(Rate);
    Group.Total += Total;
    Group.VATAmount += VATAmount;
    Group.TaxBase += TaxBase;
}

void TInvoiceTotalsVATGroupsInfo::AddAmountWithVAT(Currency Total, double Rate)
{
    const Currency TaxBase = Total * 100 / (Currency(Rate) + 100);
    AddAmounts(Total, Total - TaxBase, TaxBase, Rate);
}

void TInvoiceTotalsVATGroupsInfo::ApplyDiscount(const std::function<Currency(Currency Amount)>& Discounted)
{
    for (auto& Group : FGroups) {
        Group.Total = Discounted(Group.Total);
        Group.TaxBase = Discounted(Group.TaxBase);
        Group.VATAmount = Group.Total - Group.TaxBase;
    }
}

void TInvoiceTotalsVATGroupsInfo::RemoveEmptyGroups()
{
    std::erase_if(FGroups, [](const auto& Group) { return Group.IsEmpty(); });
}

Currency TInvoiceTotalsVATGroupsInfo::GetTotal(TValueKind Kind) const
{
    Currency Sum;
    for (const auto& Group : FGroups)
        Sum += Group.*Kind;
    return Sum;
}

// Rounds the groups and makes their sum agree with the expected one. A missing amount is added to the largest
// group. An excess is taken off one group after the other; each keeps a stotinka while others have more.
// Groups without VAT get no part of the tax.
void TInvoiceTotalsVATGroupsInfo::Reconcile(TValueKind Kind, Currency Expected)
{
    constexpr Currency Stotinka = Currency::FromUnits(100);
    std::vector<TInvoiceTotalsVATGroupInfo*> Groups;
    for (auto& Group : FGroups) {
        Group.*Kind = RoundCurrencyTo2(rmHalfUp, Group.*Kind);
        if (!Group.IsEmpty() && (Kind != &TInvoiceTotalsVATGroupInfo::VATAmount || Group.VATRate > 0))
            Groups.push_back(&Group);
    }
    Currency Excess = GetTotal(Kind) - Expected;
    if (Excess < 0)
        std::ranges::stable_sort(Groups, std::greater(), &TInvoiceTotalsVATGroupInfo::Total);
    for (const Currency Kept : {Stotinka, Currency()})
        for (auto* Group : Groups) {
            if (-Stotinka < Excess && Excess < Stotinka)
                return;
            Currency& Value = Group->*Kind;
            const bool GivesAll = Excess < 0 || Value < 0; // returned goods have no stotinka to keep
            const Currency Taken = GivesAll ? Excess : std::clamp(Value - Kept, Currency(), Excess);
            Value -= Taken;
            Excess -= Taken;
        }
}

void TInvoiceTotalsVATGroupsInfo::ReconcileAll(Currency VATAmount, Currency Total)
{
    Reconcile(&TInvoiceTotalsVATGroupInfo::Total, Total);
    Reconcile(&TInvoiceTotalsVATGroupInfo::VATAmount, VATAmount);
    for (auto& Group : FGroups)
        Group.TaxBase = Group.Total - Group.VATAmount;
}

void TInvoiceTotalsVATGroupsInfo::FillTwoColumns(TTwoColumnsDataContainer& Block) const
{
    const auto Fill = [&](const QString& Label, TValueKind Kind) {
        for (const auto& Group : FGroups)
            if (!Group.IsEmpty())
                Block.Add(Label + FormatFloat("0.##", Group.VATRate) + "%:", Format("%.2m", {Group.*Kind}));
    };
    Fill("Данъчна основа за ", &TInvoiceTotalsVATGroupInfo::TaxBase);
    Fill("Стойност ДДС за ", &TInvoiceTotalsVATGroupInfo::VATAmount);
}

Currency VATWithin(Currency Total, double Rate)
{
    return RoundCurrencyTo2(rmHalfUp, Total * (Rate / (100 + Rate)));
}

double GetArticleVAT(int ArticleID)
{
    return GetQueryValue("SELECT VAT FROM ARTICLE WHERE ID = :ID", {{"ID", ArticleID}}).toDouble();
}

double GetDeliveryItemVAT(int LotID)
{
    return GetQueryValue("SELECT VAT FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", LotID}}).toDouble();
}

double ResolveVATRate(int LotID, int ArticleID, double SecondRate, double FirstRate)
{
    constexpr double StandardRate = 20;
    if (FirstRate > -1)
        return FirstRate;
    if (ArticleID > -1)
        return GetArticleVAT(ArticleID);
    if (SecondRate > -1)
        return SecondRate;
    return LotID > -1 ? GetDeliveryItemVAT(LotID) : StandardRate;
}
