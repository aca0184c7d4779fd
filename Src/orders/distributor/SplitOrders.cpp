#include "Src/orders/distributor/SplitOrders.h"

#include "Library/dialogs/DVDialog.h"
#include "Library/values/Rounding.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

class TSplitDialog : public TDVDialog {
public:
    PARAMETER(bool, SplitOrder, "Разделяй заявката", GeneralOptions->SplitAutoOrder());
    PARAMETER(int, SplitQuantity, "Макс. брой позиции: ", GeneralOptions->AutoOrderSplitQuantity());
    PARAMETER(Currency, SplitAmount, "Макс. стойност: ", Currency(GeneralOptions->AutoOrderSplitAmount()));

    TSplitDialog() : TDVDialog("Разделяне на заявката") {}

protected:
    void CheckForm() override
    {
        if (SplitQuantity.Entered() < 0 || SplitAmount.Entered() < Currency(0))
            throw EError("Ограниченията не могат да бъдат отрицателни.");
    }
};

} // namespace

TOrderLimits ReadOrderLimits()
{
    return {.IsOn = GeneralOptions->SplitAutoOrder(),
            .Lines = GeneralOptions->AutoOrderSplitQuantity(),
            .Sum = Currency(GeneralOptions->AutoOrderSplitAmount())};
}

bool EditOrderLimits()
{
    TSplitDialog Dialog;
    if (!Dialog.Execute())
        return false;
    GeneralOptions->SetSplitAutoOrder(Dialog.SplitOrder);
    GeneralOptions->SetAutoOrderSplitQuantity(Dialog.SplitQuantity);
    GeneralOptions->SetAutoOrderSplitAmount(Currency(Dialog.SplitAmount).ToDouble());
    GeneralOptions->Save();
    return true;
}

bool HasRoom(const TOrderLines& Order, const TOrderLimits& Limits, Currency Worth)
{
    if (!Limits.AreSet() || Order.Count() == 0)
        return true;
    if (Limits.Lines > 0 && Order.Count() >= Limits.Lines)
        return false;
    return Limits.Sum < Currency::FromUnits(100) ||
           Order.Sum() + RoundCurrencyTo2(rmHalfUp, Worth) <= Limits.Sum;
}

void StartOrder(TInternetOrder& Order)
{
    Order.Orders.push_back(std::make_unique<TOrderLines>());
    Order.Shown = static_cast<int>(Order.Orders.size()) - 1;
}

void RemoveOrder(TInternetOrder& Order, int Index)
{
    if (Order.Orders.size() < 2)
        return;
    Order.Gone.push_back(std::move(Order.Orders[Index]));
    Order.Orders.erase(Order.Orders.begin() + Index);
    if (Order.Shown > Index || Order.Shown == std::ssize(Order.Orders))
        --Order.Shown;
}

bool RemoveEmptyOrders(TInternetOrder& Order)
{
    const size_t Before = Order.Orders.size();
    for (int At = static_cast<int>(Before) - 1; At >= 0; --At)
        if (Order.Orders[At]->Count() == 0)
            RemoveOrder(Order, At);
    return Order.Orders.size() < Before;
}

void MoveLines(TInternetOrder& Order, const std::vector<TOrderLine*>& Lines, int To)
{
    TOrderLines& From = Order.Lines();
    if (To < 0 || To >= std::ssize(Order.Orders)) {
        To = static_cast<int>(Order.Orders.size());
        Order.Orders.push_back(std::make_unique<TOrderLines>());
    }
    for (const TOrderLine* Line : Lines)
        Order.Orders[To]->Add(From.Take(From.IndexOf(*Line)));
    if (From.Count() == 0)
        RemoveOrder(Order, Order.Shown);
}

bool GatherTargetActions(TInternetOrder& Order)
{
    auto Gathered = std::make_unique<TOrderLines>();
    for (const auto& Lines : Order.Orders)
        for (int At = 0; At < Lines->Count();)
            if ((*Lines)[At].Offer.InTargetAction)
                Gathered->Add(Lines->Take(At));
            else
                ++At;
    if (Gathered->Count() == 0)
        return false;
    Order.Orders.push_back(std::move(Gathered));
    RemoveEmptyOrders(Order);
    Order.Shown = static_cast<int>(Order.Orders.size()) - 1;
    return true;
}

void MergeOrders(TInternetOrder& Order)
{
    while (Order.Orders.size() > 1) {
        while (Order.Orders[1]->Count() > 0)
            Order.Orders[0]->Add(Order.Orders[1]->Take(0));
        RemoveOrder(Order, 1);
    }
    Order.Shown = 0;
}

void DivideOrder(TInternetOrder& Order, const TOrderLimits& Limits)
{
    TOrderLines& From = Order.Lines();
    const int First = Order.Shown;
    std::vector<std::unique_ptr<TOrderLine>> Lines;
    while (From.Count() > 0)
        Lines.push_back(From.Take(0));
    for (auto& Line : Lines) {
        if (!HasRoom(Order.Lines(), Limits, Line->Total().value_or(0)))
            StartOrder(Order);
        Order.Lines().Add(std::move(Line));
    }
    Order.Shown = First;
}
