#include "Src/report-catalogue/invoices/Invoices.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Users.h"
#include "Src/fiscal/documents/FiscalWords.h"
#include "Src/report-catalogue/invoices/InvoicePrintout.h"
#include "Src/reports/ReportClasses.h"
#include "Src/sale/corrections/SaleCorrection.h"

namespace {

// Returned goods stand with a quantity below 0, cheaper ones with a price below 0. Both count in the smallest
// unit, and so do their prices, so that each row multiplies out.
class TSaleCorrectionReportData : public TInvoicePrintout {
    void DataModuleCreate() override
    {
        const auto& Note = Document<TSaleCorrection>();
        const TSaleDocument& Sale = Note.Sale();
        QList<TParams> Rows;
        QStringList Reasons;
        for (const TSaleCorrectionItem& Item : Note.Items) {
            if (!Item.HasDelta())
                continue;
            const bool IsReturn = Item.DeltaQuantity() < 0;
            Reasons << (IsReturn ? "връщане на стока" : "намаление на цената");
            const int Quantity = IsReturn ? Item.DeltaQuantity() : Item.QuantityBefore;
            Rows.append(RowOf(Sale, {Item.Line, Item.Part, Item.MeasureName(), Quantity, double(Quantity),
                                     Item.GetTotalWithDiscount(), Item.TotalDeltaPrice()}));
            ValueIn(Rows.last(), "UNIT_SALE_PRICE_INCL_VAT") =
                IsReturn ? Item.UnitSalePrice() : Item.DeltaPrice();
        }
        Reasons.removeDuplicates();
        AddItems("SaleCorrectionItems", Rows, Sale, Note.Totals());
        AddCopies(0);
        AddParties(Sale);
        AddValues({{"SaleNo", Note.DocumentNo},
                   {"SaleDate", Note.DocumentDate},
                   {"PaymentType",
                    GetQueryValue("SELECT NAME FROM N_PAYMENT_TYPE WHERE ID = FN_REFUND_PAYMENT_TYPE(:ID)",
                                  {{"ID", Sale.ID()}})},
                   {"CorUserName", GetUserName(Note.UserID)},
                   {"CorInvoiceNo", Note.InvoiceNo},
                   {"CorInvoiceDate", Note.InvoiceDate.date()},
                   {"Reason", Reasons.join(" и ")},
                   {"Remark", MaskFiscalWords(Note.Remark)}});
    }
};

} // namespace

void RegisterCreditNotePrintout()
{
    RegisterReportDataClassNoParams<TSaleCorrectionReportData>("Корекционна фактура");
}
