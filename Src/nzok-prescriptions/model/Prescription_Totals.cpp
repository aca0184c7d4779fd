#include "Src/nzok-prescriptions/model/Prescription.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

Currency SumOfLines(const TPrescription& Prescription, Currency (TPrescriptionItem::*Amount)() const)
{
    Currency Sum;
    for (const TPrescriptionItem* Item : Prescription.Items())
        Sum += (Item->*Amount)();
    return Sum;
}

// The lot's buy price with its corrections up to that day.
Currency GetDeliveryItemBuyPrice(int LotID, QDate Day)
{
    return GetQueryValue(R"(SELECT L.BUY_PRICE + COALESCE(C.DELTA_PRICE, 0)
                            FROM DELIVERY_ITEM L
                            LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(:DAY_OF, L.ID) C ON TRUE
                            WHERE L.ID = :ID)",
                         {{"ID", LotID}, {"DAY_OF", Day}})
        .value<Currency>();
}

} // namespace

void TPrescription::ChangeDiscountMethod(TDiscountMethod Method)
{
    std::array<double, LineCount> Percents{};
    for (const TPrescriptionItem* Item : Items())
        Percents.at(Item->Index()) = DiscountBy(Method, Item->Discount());
    TSaleDocument::ChangeDiscountMethod(Method);
    for (TPrescriptionItem* Item : Items())
        Item->SetDiscount(Percents.at(Item->Index()));
    Recalculate();
}

void TPrescription::SetAdditionalDiscountAdded(const double& Percent)
{
    const double Usual = GeneralOptions->AdditionalDiscountNZOK().ToDouble();
    for (TPrescriptionItem* Item : Items())
        Percent > 0.01 ? Item->AddDiscount(Percent) : Item->TakeDiscountOff(Usual);
    Publish(FAdditionalDiscountAdded, Percent);
}

void TPrescription::Recalculate(const TRecalculation& How)
{
    for (TPrescriptionItem* Item : Items())
        Item->Recalculate(How);
    if (IsNew() && Discount() > 0 && GeneralOptions->LimitSalePriceToSupplierPriceInSaleNZOK())
        LimitDiscountToMinimumPrices();

    FReimbursationTotal = SumOfLines(*this, &TPrescriptionItem::ReimbursationPrice);
    FPatientTotal = WithSaleDiscount(SumOfLines(*this, &TPrescriptionItem::PatientPrice));
    FPatientTotalNoVAT = WithSaleDiscount(SumOfLines(*this, &TPrescriptionItem::PatientPriceNoVAT));
    if (AppOptions->AdvancedOptions()->ShowPrescriptionBuyPriceTotal())
        CalcBuyPriceTotals();
}

void TPrescription::LimitDiscountToMinimumPrices()
{
    const bool Multiplies = DiscountMethod() == dmMathematical;
    for (const TPrescriptionItem* Item : Items())
        for (const TRpDelivery* Part : Item->Deliveries()) {
            const Currency Minimum = Part->MinimumPackPrice();
            const Currency Least =
                (Minimum - Item->UnitReimbursationPrice()) * Part->GivenQuantity() / Item->AtomicFactor();
            const Currency Amount = Part->PatientAmount();
            const Currency Paid =
                ToCents(Multiplies ? Amount * (1 - Discount() / 100) : Amount / (1 + Discount() / 100));
            if (Minimum > Item->UnitSalePrice() || (Least > Paid && Least >= Amount))
                return SetDiscount(0);
            if (Least > Paid)
                SetDiscount(((Amount - Least) * 100 / (Multiplies ? Amount : Least)).ToDouble());
        }
}

Currency TPrescription::WithSaleDiscount(Currency Amount) const
{
    return WithPrescriptionDiscount(Amount, Discount(), DiscountMethod());
}

Currency TPrescription::GetTotalPriceNoVAT() const
{
    const QList<TTaxedAmount> Amounts = TaxedAmounts(*this);
    return SingleRate(Amounts) ? TaxBaseOf(*this, Amounts, PatientTotal()) : PatientTotalNoVAT();
}

Currency TPrescription::GetSelectedItemsPatientTotal(TChosenLines Chosen) const
{
    Currency Sum;
    for (const TPrescriptionItem* Item : Items())
        if (Chosen[Item->Index()])
            Sum += Item->PatientPrice();
    return WithDiscountOnChosenLines(Sum, Discount(), DiscountMethod());
}

Currency TPrescription::GetPatientReimbursementForDiagnoses(const QString& MKB1, const QString& MKB2,
                                                            QDate First, QDate Last) const
{
    return GetQueryValue(R"(
        SELECT SUM(CAST(I.GIVEN_QUANTITY * P.UNIT_REIMBURSATION_PRICE / COALESCE(M.FACTOR, 1) AS NUMERIC(15, 2)))
        FROM SALE S
        JOIN SALE_ITEM I ON I.SALE_ID = S.ID
        JOIN PRESCRIPTION_ITEM P ON P.ID = I.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        WHERE S.CUSTOMER_ID = :PATIENT AND S.ID <> :ID AND CAST(S.SALE_DATE AS DATE) BETWEEN :FIRST_DAY AND :LAST_DAY
          AND P.MKB IN (:MKB1, :MKB2) AND N.IS_STORNED IS DISTINCT FROM 'T')",
                         {{"PATIENT", Customer.ID()},
                          {"ID", ID()},
                          {"FIRST_DAY", First},
                          {"LAST_DAY", Last},
                          {"MKB1", MKB1},
                          {"MKB2", MKB2}})
        .value<Currency>();
}

double BuyPriceTotalFactor()
{
    return AppOptions->SaleNZOKBuyPriceTotalKoef() > 0 ? AppOptions->SaleNZOKBuyPriceTotalKoef() : 1;
}

void TPrescription::CalcBuyPriceTotals()
{
    const bool WithCard = AppOptions->AdvancedOptions()->IncludePfizerDiscountInPrescBuyPriceTotal();
    FPatientBuyPriceTotal = FReimbBuyPriceTotal = 0;
    for (const TPrescriptionItem* Item : Items()) {
        if (Item->Article.IS_FREE())
            continue;
        for (const TRpDelivery* Part : Item->Deliveries()) {
            const Currency AboveFund = GetDeliveryItemBuyPrice(Part->DeliveryItemID, SaleDate().date()) -
                                       Item->UnitReimbursationPrice();
            const double Packs = double(Part->GivenQuantity()) / Item->AtomicFactor();
            const Currency Amount =
                ToCents(AboveFund * (Packs * (WithCard ? 1 - Part->CardDiscount / 100 : 1)));
            FPatientBuyPriceTotal += std::max(ToCents(Amount * BuyPriceTotalFactor()), Currency());
        }
        FReimbBuyPriceTotal += FundShareByUnits(Item->UnitReimbursationPrice(), Item->AtomicFactor(),
                                                Item->DistributedQuantity());
    }
    emit BuyPriceTotalsChanged();
}
