#include "Src/nzok-prescriptions/model/SaleNZOKCustomerBuyPriceTotalsForm.h"

#include "Platform/data/MemTable.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-prescriptions/model/Prescription.h"

static std::unique_ptr<TQuery> OpenOthersOfDay(const TPrescription& Prescription)
{
    return OpenQuery(
        R"(
        SELECT PRESCRIPTION_NO,
               SUM(CAST(ABOVE_FUND * CAST(:FACTOR AS NUMERIC(9, 4))
                        * IIF(CAST(:WITH_CARD AS CHAR(1)) = 'T', 1 - CARD_DISCOUNT / 100, 1)
                        AS NUMERIC(15, 2))) TOTAL_BUY_PRICE,
               CAST(SUM(OF_FUND) AS NUMERIC(15, 2)) TOTAL_REIMB_PRICE
        FROM (SELECT P.PRESCRIPTION_NO, CAST(COALESCE(F.DISCOUNT, 0) AS NUMERIC(9, 4)) CARD_DISCOUNT,
                     CAST(MAXVALUE(L.BUY_PRICE + COALESCE(C.DELTA_PRICE, 0) - R.UNIT_REIMBURSATION_PRICE, 0)
                          * I.GIVEN_QUANTITY / M.FACTOR AS NUMERIC(15, 2)) ABOVE_FUND,
                     CAST(CAST(R.UNIT_REIMBURSATION_PRICE AS NUMERIC(18, 6)) / M.FACTOR AS NUMERIC(15, 5))
                          * I.GIVEN_QUANTITY OF_FUND
              FROM SALE S
              JOIN PRESCRIPTION P ON P.ID = S.ID
              JOIN SALE_ITEM I ON I.SALE_ID = S.ID
              JOIN PRESCRIPTION_ITEM R ON R.ID = I.ID
              JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
              JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
              LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(S.SALE_DATE, L.ID) C ON TRUE
              LEFT JOIN FUND_SALE_ITEM F ON F.ID = I.ID
              LEFT JOIN N18_SALE N ON N.ID = S.ID
              WHERE S.CUSTOMER_ID = :PATIENT AND CAST(S.SALE_DATE AS DATE) = :SALE_DAY AND S.ID <> :ID
                AND N.IS_STORNED IS DISTINCT FROM 'T')
        GROUP BY PRESCRIPTION_NO
        ORDER BY PRESCRIPTION_NO)",
        {{"FACTOR", BuyPriceTotalFactor()},
         {"WITH_CARD", AppOptions->AdvancedOptions()->IncludePfizerDiscountInPrescBuyPriceTotal()},
         {"PATIENT", Prescription.Customer.ID()},
         {"SALE_DAY", Prescription.SaleDate().date()},
         {"ID", Prescription.ID()}});
}

TSaleNZOKCustomerBuyPriceTotalsForm::TSaleNZOKCustomerBuyPriceTotalsForm(const TPrescription& Prescription,
                                                                         QWidget* Owner)
    : TTVNForm("Суми по покупни цени", Owner)
{
    auto* Totals = new TMemTable({{"PRESCRIPTION_NO", TFieldType::Integer},
                                  {"TOTAL_BUY_PRICE", TFieldType::Currency},
                                  {"TOTAL_REIMB_PRICE", TFieldType::Currency}},
                                 this);
    Totals->Open();
    Currency Total;
    const auto Add = [&](int Number, Currency AboveFund, Currency OfFund) {
        Totals->AppendRow({Number, AboveFund, OfFund});
        Total += AboveFund + OfFund;
    };
    for (const auto Rows = OpenOthersOfDay(Prescription); !Rows->IsEof(); Rows->Next())
        Add(Rows->Field(0).AsInteger(), Rows->Field(1).AsCurrency(), Rows->Field(2).AsCurrency());
    Add(Prescription.PrescriptionNo(), Prescription.PatientBuyPriceTotal(),
        Prescription.ReimbBuyPriceTotal());
    dgrdSaleNZOKCustomerTotals->SetDataSet(Totals);
    dgrdSaleNZOKCustomerTotals->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 52);
    FormStore.Keep({dgrdSaleNZOKCustomerTotals});

    lblPatientData->setText(Prescription.Customer.Name());
    lblSaleDateData->setText(FormatDateTime("dd.mm.yyyy", Prescription.SaleDate()));
    lblTotalData->setText(Format("%2.2m", {Total}));
    QFont Bold = font();
    Bold.setBold(true);
    for (QLabel* Label : {lblPatientData, lblSaleDateData, lblTotalData})
        Label->setFont(Bold);
    Lay({{"Пациент :", lblPatientData},
         {"Дата :", lblSaleDateData},
         {dgrdSaleNZOKCustomerTotals},
         {"Общо :", lblTotalData},
         {acClose}});
}

void TPrescription::ShowBuyPriceTotals(QWidget* Owner)
{
    CalcBuyPriceTotals();
    TSaleNZOKCustomerBuyPriceTotalsForm(*this, Owner).ShowModal();
}
