#include "Src/sale/model/RetailSale.h"

#include "Src/core/N18Mode.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/reports/ReportParameters.h"
#include "Src/reports/Reports.h"
#include "Src/settings/AppOptions.h"

namespace {

void PreviewSale(TSale& Sale, const QString& Report, bool IsProforma, bool IsPackingList)
{
    SharedReportParameters().Clear();
    SharedReportParameters().AddParameter("IsProforma", rdtString, IsProforma ? "T" : "F");
    SharedReportParameters().AddParameter("IsPackingList", rdtString, IsPackingList ? "T" : "F");
    PreviewReport(Report, &Sale);
}

} // namespace

TReceiptSource TSale::Receipt() const
{
    TReceiptSource Source = ReceiptHeader(EReceiptKind::Sale);
    Source.MixedPayments = MixedPaymentsInfo;
    for (const TSaleItem& Line : Items) {
        if (Line.DeliverySales.Count() == 0)
            continue;
        TReceiptLine Printed = Line.ReceiptLine();
        if (AppOptions->AdvancedOptions()->UseGroupedBySaleItemTickets()) {
            Printed.Measure = Line.Measure().Name;
            Printed.QuantityText = Line.QuantityVisual();
            Printed.Quantity = Line.Quantity();
            Printed.Gross = Line.TotalPriceNoDiscount();
            Printed.Total = Line.GetTotalPrice();
            Printed.Discount = Line.GetDiscount();
            Source.Lines.append(Printed);
            continue;
        }
        for (const TDeliverySale& Part : Line.DeliverySales) {
            Printed.Quantity = Part.GivenQuantity();
            Printed.Gross = Part.GetTotalPriceNoDiscount();
            Printed.Total = Part.TotalPrice();
            Printed.Discount = Part.Discount();
            Source.Lines.append(Printed);
        }
    }
    return Source;
}

bool TSale::PrintTicket(int SaleID)
{
    TSale Sale;
    Sale.Load(SaleID);
    if (Sale.Items.Count() == 0)
        throw EError("Продажбата е анулирана и за нея не се печата фискален бон.");
    if (N18Mode && !IsFiscalReceiptPaymentType(Sale.PaymentType()))
        return false;
    return PrintReceipt(Sale.Receipt(), Sale.N18Document) == EReceipt::Printed;
}

void TSale::PrintInvoice()
{
    if (CashRegisterPrintsInvoice(*this)) {
        SaveSaleInvoice(*this);
        TReceiptSource Source = Receipt();
        Source.Invoice = ReceiptInvoice();
        PrintReceipt(Source, N18Document);
        return;
    }
    AskZeroVATReason(*this);
    SaveSaleInvoice(*this);
    PreviewSale(*this,
                HasUnifiedInvoice(*this)       ? "Директна продажба - фактура 07"
                : IsTaxed() && HasTaxedItems() ? "Директна продажба - данъчна фактура"
                                               : "Директна продажба - опростена фактура",
                false, false);
}

void TSale::PrintOnScreen(bool IsProforma)
{
    PreviewSale(*this, "Директна продажба - на екран", IsProforma, false);
}

void TSale::PrintPackingList()
{
    PreviewSale(*this, "Директна продажба - опаковъчен лист", false, true);
}
