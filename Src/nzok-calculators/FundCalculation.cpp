#include "Src/nzok-calculators/FundCalculation.h"

#include "Src/core/users/Session.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/transfers/LinkedLots.h"

TFundCalculation::TFundCalculation(std::vector<TObjectColumn<TCalculatorLine>> Columns)
    : Items(std::move(Columns)), DiscountMethod(TDiscountMethod(GeneralOptions->SALE_DISCOUNT_METHOD()))
{}

QList<TCalculatorLine*> TFundCalculation::Lines() const
{
    QList<TCalculatorLine*> Filled;
    for (TCalculatorLine& Line : Items)
        if (Line.HasArticle())
            Filled << &Line;
    return Filled;
}

TCalculatorLine* TFundCalculation::FindItemByArticle(int ArticleID) const
{
    for (TCalculatorLine* Line : Lines())
        if (Line->Article.ID() == ArticleID)
            return Line;
    return nullptr;
}

TCalculatorLine& TFundCalculation::AddLine()
{
    return Items.Add(std::make_unique<TCalculatorLine>(*this));
}

Currency TFundCalculation::PatientTotal() const
{
    Currency Sum;
    for (const TCalculatorLine* Line : Lines())
        Sum += Line->Shares().Patient;
    return Sum;
}

Currency TFundCalculation::ReimbursationTotal() const
{
    Currency Sum;
    for (const TCalculatorLine* Line : Lines())
        Sum += Line->Shares().Reimbursation;
    return Sum;
}

int TFundCalculation::FreeItemsCount() const
{
    return int(
        std::ranges::count_if(Lines(), [](const TCalculatorLine* Line) { return Line->Article.IS_FREE(); }));
}

Currency TFundCalculation::GetTotalAfterDiscounts()
{
    const QList<TCalculatorLine*> All = Lines();
    Currency Total;
    for (qsizetype First = 0; First < All.size(); First += TPrescription::LineCount) {
        TPrescription Trial;
        Prescribe(Trial, All.mid(First, TPrescription::LineCount));
        Currency Asked; // for the quantities of the lines: lots may lower a discount, but not a quantity
        for (const TPrescriptionItem* Item : Trial.Items())
            Asked += ShareLine(Item->Prices(), Item->Discount(), Item->PrescribedQuantity(),
                               TFundRounding::Of(Trial.Rounding()))
                         .Patient;
        Total += Trial.WithSaleDiscount(Asked);
        if (Currency(Trial.Discount()) < Currency(Discount)) {
            Discount = Trial.Discount();
            if (First > 0)
                return GetTotalAfterDiscounts();
        }
    }
    return Total;
}

void TFundCalculation::Prescribe(TPrescription& Prescription, const QList<TCalculatorLine*>& Chosen) const
{
    Prescription.SetDiscountMethod(DiscountMethod);
    Prescription.SetDiscount(Discount);
    int Index = 0;
    for (const TCalculatorLine* Line : Chosen) {
        TPrescriptionItem& Item = Prescription.GetItem(Index++);
        if (!Item.SetArticle(Line->Article.ID()))
            throw EError(
                Format("Стоката %s вече не съществува. Изтрийте позицията.", {Line->Article.CYR_NAME()}));
        Item.SetUnitSalePrice(Line->UnitSalePrice);
        Item.SetUnitReimbursationPrice(Line->UnitReimbursationPrice());
        Item.SetDiscount(Line->Discount);
        Item.SetPrescribedQuantity(Line->Quantity());
        Item.SetGivenQuantity(Line->Quantity());
        Item.AutoDistributeQuantity(MayUseGeneralStore(), false);
        Item.EMVSInfo = Line->EMVSInfo;
    }
    Prescription.Recalculate({.WarnOnly = true});
}

TReceiptSource TFundCalculation::Receipt() const
{
    // As with any prescription, a payment that is made later is not registered now.
    TReceiptSource Source{.Kind = PaymentType == ptDeferred ? EReceiptKind::Prescription
                                                            : EReceiptKind::Calculator,
                          .UserID = GetCurrentUserID(),
                          .Date = N18Now(),
                          .PaymentTypeID = PaymentType,
                          .Total = WithPrescriptionDiscount(PatientTotal(), Discount, DiscountMethod),
                          .Discount = Discount,
                          .DiscountMethod = DiscountMethod,
                          .IsTaxed = GeneralOptions->IS_TAX_REGISTERED()};
    for (const TCalculatorLine* Line : Lines()) {
        const TItemRow Money = Line->Parts().first()->Row();
        TReceiptLine& Printed = Source.Lines.emplaceBack(Line->ReceiptLine());
        Printed.Quantity = Line->Quantity();
        Printed.Gross = ShowsLineDiscounts ? Money.Gross : Money.Total;
        Printed.Total = Money.Total;
        Printed.Discount = ShowsLineDiscounts ? Money.Discount : 0;
        Printed.FundShare = Line->Shares().Reimbursation;
        Printed.FullyPaid = Line->Article.IS_FULLY_PAID();
        Source.IsProtocol |= Line->Article.NZOK_GROUP() >= 2 && Line->Article.NZOK_GROUP() <= 4;
    }
    return Source;
}
