#include "Src/fiscal/documents/MixedPayments.h"

#include "Src/fiscal/documents/Cents.h"
#include "Src/fiscal/documents/SaleMixedPaymentForm.h"

void TSaleMixedPaymentsInfo::SetSaleTotalPrice(Currency Total)
{
    FSaleTotalPrice = Total;
    Rebalance();
}

void TSaleMixedPaymentsInfo::SetPayment(TPaymentType TypeID, Currency Amount)
{
    if (IndexOf(TypeID) < 0)
        FPayments.append(TSaleMixedPayment{TypeID});
    SetAmount(IndexOf(TypeID), Amount);
}

void TSaleMixedPaymentsInfo::RemoveZeroPayments()
{
    FPayments.removeIf([](const TSaleMixedPayment& Payment) { return Payment.PaymentAmount.IsZero(); });
}

const TSaleMixedPayment* TSaleMixedPaymentsInfo::FindPayment(TPaymentType TypeID) const
{
    const qsizetype Index = IndexOf(TypeID);
    return Index < 0 ? nullptr : &FPayments[Index];
}

const TSaleMixedPayment* TSaleMixedPaymentsInfo::FindOtherPayment(TPaymentType TypeID) const
{
    for (const TSaleMixedPayment& Payment : FPayments)
        if (Payment.PaymentTypeID != TypeID)
            return &Payment;
    return nullptr;
}

bool TSaleMixedPaymentsInfo::ExecuteDialog(bool ReadOnly, QWidget* Owner)
{
    const TSaleMixedPayment* Other = FindOtherPayment(ptCash);
    TSaleMixedPaymentForm Form(ToCents(FSaleTotalPrice), Other ? *Other : TSaleMixedPayment{ptCard}, ReadOnly,
                               Owner);
    if (Form.ShowModal() != mrOk)
        return false;
    if (!ReadOnly) {
        FPayments = {{ptCash}, Form.OtherPayment()};
        Rebalance();
    }
    return true;
}

qsizetype TSaleMixedPaymentsInfo::IndexOf(TPaymentType TypeID) const
{
    const auto Found = std::ranges::find(FPayments, TypeID, &TSaleMixedPayment::PaymentTypeID);
    return Found == FPayments.end() ? -1 : Found - FPayments.begin();
}

Currency TSaleMixedPaymentsInfo::Unpaid() const
{
    Currency Rest = ToCents(FSaleTotalPrice);
    for (const TSaleMixedPayment& Payment : FPayments)
        Rest -= ToCents(Payment.PaymentAmount);
    return Rest;
}

void TSaleMixedPaymentsInfo::SetAmount(qsizetype Index, Currency Amount)
{
    if (std::exchange(FPayments[Index].PaymentAmount, Amount) != Amount)
        Rebalance(FPayments[Index].PaymentTypeID);
}

// Each change of an amount balances the others in turn, before the walk goes on. So a total that falls below
// the other payment ends up in cash alone.
void TSaleMixedPaymentsInfo::Rebalance(std::optional<TPaymentType> FixedType)
{
    if (FPayments.isEmpty() || Unpaid().IsZero())
        return;
    const qsizetype Fixed = FixedType ? IndexOf(*FixedType) : -1;
    if (Fixed >= 0 && ToCents(FPayments[Fixed].PaymentAmount) > ToCents(FSaleTotalPrice))
        SetAmount(Fixed, FSaleTotalPrice);
    if (Unpaid() > 0) {
        const qsizetype Taker = std::max<qsizetype>(IndexOf(ptCash), 0);
        return SetAmount(Taker, ToCents(FPayments[Taker].PaymentAmount) + Unpaid());
    }
    Currency Excess = -Unpaid();
    for (qsizetype Index = 0; Index < FPayments.size() && Excess > 0; ++Index) {
        const Currency Amount = ToCents(FPayments[Index].PaymentAmount);
        if (Index == Fixed || Amount <= 0)
            continue;
        const Currency Given = std::min(Amount, Excess);
        SetAmount(Index, Amount - Given);
        Excess -= Given;
    }
}
