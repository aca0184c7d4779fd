#include "Src/counter/document/InvoiceTotals.h"

#include "Platform/values/Format.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/fiscal/receipts/Receipt.h"

#include <map>

namespace {

Currency NetOf(const QList<TTaxedAmount>& Amounts)
{
    Currency Net;
    for (const TTaxedAmount& Each : Amounts)
        Net += WithoutVAT(Each.Amount, Each.VAT);
    return Net;
}

TInvoiceTotals GroupedTotals(const TSaleDocument& Sale, const QList<TTaxedAmount>& Amounts, Currency Net,
                             Currency TaxBase, Currency Total)
{
    TInvoiceTotals Totals{Sale.Discount() == 0 ? TaxBase : ToCents(Net), TaxBase, Total, {}};
    Totals.Groups.InitFromVATLevels();
    for (const TTaxedAmount& Each : Amounts)
        Totals.Groups.AddAmountWithVAT(Each.Amount, Each.VAT);
    Totals.Groups.ApplyDiscount([&Sale](Currency Amount) { return Sale.WithSaleDiscount(Amount); });
    Totals.Groups.RemoveEmptyGroups();
    Totals.Groups.ReconcileAll(Totals.VAT(), Total);
    return Totals;
}

// What the receipt has of each rate. Nothing when it is over another sum: for a prescription that is paid
// later the fund's share alone is registered. Nothing either when no device knows a rate: paper needs none.
std::optional<TInvoiceTotalsVATGroupsInfo> ReceiptGroups(const TReceiptSource& Source, Currency Total)
{
    std::map<int, double> Rates; // the rates of the sale: those of the device's groups may be others by now
    for (const TReceiptLine& Line : Source.Lines) {
        const std::optional<int> Group = TTaxGroupsInfo().FindTaxGroupOfVAT(Line.VAT);
        if (!Group || Rates.try_emplace(*Group, Line.VAT).first->second != Line.VAT)
            return std::nullopt;
    }
    const TReceipt Receipt(Source, EReceiptDevice::N18);
    TInvoiceTotalsVATGroupsInfo Groups;
    Groups.InitFromVATLevels();
    for (TTaxGroupInfo Group : Receipt.TaxGroups) {
        if (const auto Sold = Rates.find(Group.TaxGroup); Sold != Rates.end())
            Group.VAT = Sold->second;
        const Currency VAT = ToCents(Group.VATAmount());
        Groups.AddAmounts(Group.Total, VAT, Group.Total - VAT, Group.VAT);
    }
    const bool IsWhole = Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::Total) == Total;
    return IsWhole ? std::optional(Groups) : std::nullopt;
}

} // namespace

TInvoiceTotals TInvoiceTotals::Reversed() const
{
    TInvoiceTotals Result{-Net, -TaxBase, -Total, {}};
    for (const TInvoiceTotalsVATGroupInfo& Group : Groups.Groups())
        Result.Groups.AddAmounts(-Group.Total, -Group.VATAmount, -Group.TaxBase, Group.VATRate);
    return Result;
}

void TInvoiceTotals::FollowReceipt(const TReceiptSource& Receipt)
{
    if (auto OnReceipt = ReceiptGroups(Receipt, Total)) {
        Groups = *std::move(OnReceipt);
        Groups.RemoveEmptyGroups();
        Groups.ReconcileAll(VAT(), Total);
    }
}

QList<TTaxedAmount> TaxedAmounts(const TSaleDocument& Sale)
{
    QList<TTaxedAmount> Amounts;
    for (const TSaleLine* Line : Sale.Lines())
        for (const TLotPart* Part : Line->Parts())
            Amounts.append({Part->Row().Total, Part->Row().VAT});
    return Amounts;
}

std::optional<double> SingleRate(const QList<TTaxedAmount>& Amounts)
{
    const double First = Amounts.isEmpty() ? StandardVAT : Amounts[0].VAT;
    const bool IsOnlyOne = std::ranges::count(Amounts, First, &TTaxedAmount::VAT) == Amounts.size();
    return IsOnlyOne ? std::optional(First) : std::nullopt;
}

Currency TaxBaseOf(const TSaleDocument& Sale, const QList<TTaxedAmount>& Amounts, Currency Total)
{
    if (const auto Rate = SingleRate(Amounts))
        return Total - VATWithin(Total, *Rate);
    const Currency Base = Sale.WithSaleDiscount(NetOf(Amounts)); // what the lines were rounded by is no VAT
    Currency Lines;
    for (const TTaxedAmount& Each : Amounts)
        Lines += Each.Amount;
    const Currency Sum = Sale.WithSaleDiscount(Lines);
    const Currency Roundings = Currency(0.01) * int(Amounts.size());
    const bool IsLinesSum = qAbs(Sum - Total) <= Roundings || Sum.IsZero();
    return IsLinesSum ? Base : ToCents(Base * (Total.ToDouble() / Sum.ToDouble()));
}

TInvoiceTotals InvoiceTotals(const TSaleDocument& Sale)
{
    Currency Net; // the sum of the printed rows
    for (const TSaleLine* Line : Sale.Lines())
        for (const TLotPart* Part : Line->Parts())
            Net += WithoutVAT(Line->PrintedTotal(*Part), Part->Row().VAT);
    TInvoiceTotals Totals =
        GroupedTotals(Sale, TaxedAmounts(Sale), Net, Sale.GetTotalPriceNoVAT(), Sale.GetTotalPrice());
    Totals.FollowReceipt(Sale.Receipt());
    return Totals;
}

TInvoiceTotals InvoiceTotals(const TSaleDocument& Sale, const QList<TTaxedAmount>& PartOfIt, Currency Total,
                             Currency MostVAT)
{
    const Currency TaxBase = std::max(TaxBaseOf(Sale, PartOfIt, Total), Total - MostVAT);
    return GroupedTotals(Sale, PartOfIt, NetOf(PartOfIt), TaxBase, Total);
}

QString SaleDiscountText(const TSaleDocument& Sale, const TInvoiceTotals& Totals)
{
    if (Sale.HasZeroVATItems() || !Sale.IsTaxed())
        return FormatFloat("0.##", Sale.Discount()) + "%";
    return Format("%m", {Totals.Net - Totals.TaxBase});
}

TTwoColumnsDataContainer GetTotalsText(const TSaleDocument& Sale, const TInvoiceTotals& Totals)
{
    const auto Money = [](Currency Amount) { return Format("%m", {Amount}); };
    TTwoColumnsDataContainer Text;
    Text.Add("Обща стойност:", Money(Totals.Net));
    if (Sale.Discount() != 0) // discounts of lines stand beside them
        Text.Add("Обща ТО:", SaleDiscountText(Sale, Totals));
    Totals.Groups.FillTwoColumns(Text);
    Text.Add("Сума за плащане:", Money(Totals.Total));
    return Text;
}
