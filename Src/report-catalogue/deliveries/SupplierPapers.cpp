#include "Src/report-catalogue/deliveries/DeliveryReports.h"

#include "Library/values/Rounding.h"
#include "Platform/data/MemTable.h"
#include "Platform/values/Format.h"
#include "Src/deliveries/Printouts.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/reports/ReportClasses.h"

namespace {

class TZaqvkaZaDostavkaReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Order = Document<TOrderPrintout>();
        FLines.Open();
        for (int Row = 0, Rows = Order.Lines.RowCount(); Row < Rows; ++Row) {
            const auto Value = [&](const char* Field) {
                return Order.Lines.FieldIndex(Field) < 0 ? QVariant() : Order.Lines.Value(Row, Field);
            };
            const bool IsKnown = !Value("ARTICLE_ID").isNull(); // else only its supplier has a name for it
            const QVariant Chosen = Value("SRC_SUPPLIER_NAME");
            FLines.AppendRow({Value("ARTICLE_ID"), Value("NZOK_CODE"),
                              Value(IsKnown ? "ARTICLE_NAME" : "SUPPL_ARTICLE_NAME"), Value("GENERICA"),
                              Value("ACTIVE_QUANTITY"), Value("AUTO_DELIVERY_MEASURE_NAME"),
                              Value("QUANTITY_ORDERED"), Value("QUANTITY_LEFT"),
                              Chosen.isNull() ? Value("SUPPLIER_NAME") : Chosen, Value("BUY_PRICE")});
        }
        Report.AddPipeline("DBZaqvkaZaDostavka", FLines);
        AddPharmacy();
        AddValues({{"Dostav4ikName", GetSupplierName(Order.SupplierID)}, {"ShowPrice", Order.ShowPrice}});
    }

    using enum TFieldType;
    TMemTable FLines{{{"ARTICLE_ID", Integer},
                      {"NZOK_CODE", String},
                      {"ARTICLE_NAME", String},
                      {"GENERICA", String},
                      {"ACTIVE_QUANTITY", String},
                      {"MEASURE_NAME", String},
                      {"QUANTITY_ORDERED", Integer},
                      {"QUANTITY_LEFT", Float},
                      {"SUPPLIER_NAME", String},
                      {"SUPPLIER_PRICE", Float}}};
};

class TSupplierCorrectionInvoiceReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Note = Document<TSupplierCreditNotePrintout>();
        const auto Money = [](Currency Amount) { return FormatFloat("###0.00", Amount); };
        const Currency Net = RoundCurrencyTo2(rmHalfUp, Note.Amount / 1.2);
        AddCompany();
        AddValues({{"DocumentDate", Note.DocumentDate},
                   {"SupplierName", Note.SupplierName},
                   {"InvoiceNo", Note.InvoiceNo},
                   {"InvoiceDate", Note.InvoiceDate},
                   {"Comment", Note.Note},
                   {"AmountNoVat", Money(Net)},
                   {"VAT", Money(Note.Amount - Net)},
                   {"Amount", Money(Note.Amount)},
                   {"PaymentType", Note.PaymentType == dpCash ? "В брой" : "Банково"}});
    }
};

} // namespace

void RegisterSupplierPapers()
{
    RegisterReportDataClassNoParams<TZaqvkaZaDostavkaReportData>("Заявка за доставка");
    RegisterReportDataClassNoParams<TSupplierCorrectionInvoiceReportData>("Стойностно кредитно известие");
}
