#include "Src/sale/payments/CustomerPayments.h"

#include "Src/sale/payments/PaymentsForm.h"
#include "Src/sale/payments/SalePaymentParamsForm.h"

namespace {

TForm* NewPaymentsForm(const TPaidDocuments& Documents, const QString& ParamsCaption)
{
    TSalePaymentParamsForm Params(ParamsCaption);
    if (Params.ShowModal() != mrOk)
        throw EAbort();
    return new TPaymentsForm(Documents, Params.Chosen());
}

TForm* NewProtocolPaymentsForm(int DocumentType)
{
    return NewPaymentsForm(
        {.Caption = "Плащания към изписвания протокол",
         .Sql =
             QString(
                 R"(SELECT INV_COR_ID ID, DOCUMENT_NO, INVOICE_NO, DOCUMENT_DATE, PAYMENT_DATE, PAID, NOT_PAID
                    FROM SP_INV_COR_PAYMENT(:START_DATE, :END_DATE, :CUSTOMER_ID, 'F')
                    WHERE DOCUMENT_TYPE_ID = %1
                    ORDER BY DOCUMENT_NO)")
                 .arg(DocumentType),
         .Table = "INV_COR",
         .Lock = lkIssueDocuments},
        "Плащания по изписване протокол");
}

} // namespace

TForm* NewSalePaymentForm()
{
    return NewPaymentsForm(
        {.Caption = "Плащания от клиентите",
         .Sql =
             R"(SELECT SALE_ID ID, DOCUMENT_NO, INVOICE_NO, SALE_DATE DOCUMENT_DATE, PAYMENT_DATE, PAID, NOT_PAID, COR_SUM
                FROM SP_SALE_PAYMENT(:START_DATE, :END_DATE, :CUSTOMER_ID, 'F')
                ORDER BY DOCUMENT_NO)",
         .Table = "SALE",
         .Lock = lkSales,
         .CanBeCredited = true},
        "Плащания от клиент - Параметри");
}

TForm* NewInvCorPaymentForm()
{
    return NewProtocolPaymentsForm(10);
}

TForm* NewInvCorPaymentFormNZOK()
{
    return NewProtocolPaymentsForm(11);
}
