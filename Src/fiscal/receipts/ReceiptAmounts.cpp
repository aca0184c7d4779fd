#include "Src/fiscal/receipts/ReceiptAmounts.h"

#include "Src/fiscal/documents/Cents.h"

namespace {

constexpr Currency OneCent = Currency::FromUnits(100);

void ClearDiscount(TReceiptItem& Item)
{
    Item.Discount = 0;
    Item.Gross = Item.Total;
}

// Puts the difference between the lines and the total on the first lines. With GrossFollows, a line without a
// discount stays without one.
void SpreadDifference(QList<TReceiptItem>& Items, Currency Total, bool GrossFollows)
{
    Currency Surplus = -Total;
    for (const TReceiptItem& Item : std::as_const(Items))
        Surplus += Item.Total;
    for (TReceiptItem& Item : Items) {
        if (Surplus.IsZero())
            return;
        const Currency Floor = Item.FundShare > 0 ? 0 : OneCent;
        const Currency Taken = Surplus < 0 ? Surplus : std::clamp(Item.Total - Floor, Currency(), Surplus);
        if (GrossFollows && Item.Gross == Item.Total)
            Item.Gross -= Taken;
        Item.Total -= Taken;
        Surplus -= Taken;
    }
}

double PercentOff(const TReceiptItem& Item, TDiscountMethod Method)
{
    if (Item.Total <= 0)
        return 100;
    const Currency Base = Method == dmMathematical ? Item.Gross : Item.Total;
    return RoundByMode(rmHalfUp, Item.DiscountSum().ToDouble() / Base.ToDouble() * 100, 100);
}

} // namespace

Currency GetGrossTotal(const QList<TReceiptItem>& Items)
{
    Currency Sum;
    for (const TReceiptItem& Item : Items)
        Sum += Item.Gross;
    return Sum;
}

void FoldSaleDiscount(QList<TReceiptItem>& Items, double Discount, TDiscountMethod Method, Currency Total)
{
    if (Discount == 0)
        return;
    for (TReceiptItem& Item : Items)
        Item.Total =
            Method == dmMathematical ? Item.Total * (1 - Discount / 100) : Item.Total / (1 + Discount / 100);
    RoundToCents(Items);
    SpreadDifference(Items, Total, false);
    for (TReceiptItem& Item : Items)
        if (Item.DiscountSum() > 0)
            Item.Discount = Item.Discount > 0 ? PercentOff(Item, Method) : Discount;
}

void ReconcileLineTotals(QList<TReceiptItem>& Items, Currency Total)
{
    SpreadDifference(Items, Total, true);
    DropNegativeDiscounts(Items);
}

void RoundToCents(QList<TReceiptItem>& Items)
{
    for (TReceiptItem& Item : Items)
        for (Currency* Amount : {&Item.Gross, &Item.Total, &Item.FundShare})
            *Amount = ToCents(*Amount);
}

void ClearLineDiscounts(QList<TReceiptItem>& Items)
{
    std::ranges::for_each(Items, ClearDiscount);
}

void DropNegativeDiscounts(QList<TReceiptItem>& Items)
{
    for (TReceiptItem& Item : Items)
        if (Item.Gross < Item.Total)
            ClearDiscount(Item);
}
