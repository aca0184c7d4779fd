#include "Src/sale/model/RetailSale.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/reports/ReportParameters.h"
#include "Src/reports/Reports.h"

namespace {

void SetSalePrintout(bool IsProforma, bool IsPackingList)
{
    SharedReportParameters().Clear();
    SharedReportParameters().SetParameterValue("IsProforma", IsProforma ? "T" : "F");
    SharedReportParameters().SetParameterValue("IsPackingList", IsPackingList ? "T" : "F");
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
    return PrintStoredSaleReceipt(Sale);
}

void TSale::PrintInvoice()
{
    SetSalePrintout(false, false);
    PrintSaleInvoice(*this, "Директна продажба");
}

void TSale::PrintOnScreen(bool IsProforma)
{
    SetSalePrintout(IsProforma, false);
    PreviewReport("Директна продажба - на екран", this);
}

void TSale::PrintPackingList()
{
    SetSalePrintout(false, true);
    PreviewReport("Директна продажба - опаковъчен лист", this);
}
