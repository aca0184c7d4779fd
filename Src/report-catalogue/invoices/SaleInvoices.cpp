#include "Src/report-catalogue/invoices/Invoices.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/documents/FiscalWords.h"
#include "Src/report-catalogue/invoices/InvoicePrintout.h"
#include "Src/reports/ReportClasses.h"
#include "Src/reports/ReportParameters.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

class TSalePrintout : public TInvoicePrintout {
protected:
    void AddSale(const TSaleDocument& Sale)
    {
        AddParties(Sale);
        AddValues({{"SaleNo", Sale.DocumentNo()},
                   {"SaleDate", Sale.SaleDate()},
                   {"PaymentType", Sale.PaymentTypeName()},
                   {"PaymentDate", Sale.PaymentDate()}});
    }
};

// A retail sale counts in the measures of its lines.
class TRetailPrintout : public TSalePrintout {
protected:
    TMemTable& AddRetailSale()
    {
        const TSale& Sale = Document<TSale>();
        QList<TParams> Rows;
        for (const TSaleItem& Line : Sale.Items)
            for (const TDeliverySale& Part : Line.DeliverySales)
                Rows.append(RetailRow(Line, Part));
        TMemTable& Items = AddItems("DirectSaleItems", Rows, Sale, InvoiceTotals(Sale));
        if (AppOptions->AdvancedOptions()->SortDirectSalePreviewByArticleName())
            Items.SortBy("ARTICLE_NAME");
        AddSale(Sale);
        AddValues(
            {{"Remark", MaskFiscalWords(Sale.Remark())},
             {"InvoiceRemark", MaskFiscalWords(Sale.InvoiceRemark())},
             {"ShipmentAddress", Sale.Customer.ShipmentAddress()},
             {"ShowShipmentAddress", FlagText(GeneralOptions->ShowShipmentAddressInDirectSaleInvoices())}});
        return Items;
    }

private:
    static TParams RetailRow(const TSaleItem& Line, const TDeliverySale& Part)
    {
        const TArticle& Article = Line.Article;
        const double Count = double(Part.GivenQuantity()) * Line.Measure().Factor / Line.AtomicFactor();
        TParams Row = RowOf(Line.Sale(), {Line, Part, Line.Measure().ShortName, Part.GetQuantityVisual(),
                                          Count, Line.PrintedTotal(Part), Part.GetTotalPriceNoDiscount()});
        const auto AsFraction = [&](int Units) {
            return QuantityAsFraction(Units * Line.Measure().Factor, Line.AtomicFactor());
        };
        ValueIn(Row, "QUANTITY_AS_FRACTION") = AsFraction(Part.GivenQuantity());
        ValueIn(Row, "EXPIRY_DATE") = Part.ExpiryDate; // a sale that is only printed names no lots
        return Row + TParams{{"SALE_DISCOUNT", Line.Sale().Discount()},
                             {"SALE_DISCOUNT_METHOD", Line.Sale().DiscountMethodNumber()},
                             {"SHALF_NAME", Article.GetShelfName().left(5)},
                             {"QUANTITY_LEFT", Line.QuantityLeftVisual()},
                             {"QUANTITY_LEFT_AS_FRACTION", AsFraction(Line.QuantityLeft)},
                             {"BARCODE1", Article.BARCODE1()},
                             {"DIRECT_SALE_MAX_PRICE", Article.DIRECT_SALE_MAX_PRICE()},
                             {"ARTICLE_BASE_PRICE", Article.BASE_PRICE()},
                             {"ARTICLE_IAL_INN", Article.IAL_INN()},
                             {"ARTICLE_ACTIVE_QUANTITY", Article.ACTIVE_QUANTITY()},
                             {"ARTICLE_IAL_MAX_PRICE", Article.NSCRLP_MAX_PRICE()}};
    }
};

// The sale on the screen, as a proforma or a packing list, and its invoices of before 2007.
class TDirectSaleReportData : public TRetailPrintout {
    void DataModuleCreate() override
    {
        const bool IsPackingList = SharedReportParameters().GetParameterValue("IsPackingList") == "T";
        if (IsPackingList)
            for (TSaleItem& Line : Document<TSale>().Items)
                Line.RefreshQuantityLeft();
        TMemTable& Items = AddRetailSale();
        if (IsPackingList && AppOptions->AdvancedOptions()->SortPackingListPreviewByShelfName())
            Items.SortBy("SHALF_NAME");
        AddCopies(0);
        AddValues({{"IsProforma", SharedReportParameters().GetParameterValue("IsProforma") == "T"},
                   {"IsPackingList", IsPackingList}});
    }
};

class TDirectSaleReportData07 : public TRetailPrintout {
    void DataModuleCreate() override
    {
        AddRetailSale();
        AddCopies(AppOptions->NumberOfCopiesOfDirectSaleInvoice());
        FillSaleHeaderData();
    }

    // The single values once more, as one row.
    void FillSaleHeaderData()
    {
        static const QList<std::pair<QString, QString>> Columns{
            {"DOCUMENT_NO", "SaleNo"},
            {"SALE_DATE", "SaleDate"},
            {"DISCOUNT", "TO"},
            {"TOTAL_WOTO", "SaleTotalWithoutTO"},
            {"DEFAULT_VAT", "VATPercent"},
            {"VAT", "VAT"},
            {"VAT_AS_STR", "VATSpoken"},
            {"TOTAL_INCL_TO", "SaleTotal"},
            {"TOTAL_INCL_TO_AS_STR", "SaleTotalSpoken"},
            {"SALES_MAN", "SalesMan"},
            {"INVOICE_NO", "InvoiceNo"},
            {"INVOICE_DATE", "InvoiceDate"},
            {"CUSTOMER_COMPANY_NAME", "InvClientName"},
            {"CUSTOMER_COMPANY_ADDRESS", "InvClientAddress"},
            {"CUSTOMER_TEL", "InvClientTel"},
            {"CUSTOMER_TAX_NO", "InvClientTaxNo"},
            {"CUSTOMER_BULSTAT", "InvClientBulstat"},
            {"CUSTOMER_MOL", "InvClientMOL"},
            {"CUSTOMER_RECIPIENT_NAME", "InvRecipientName"},
            {"CUSTOMER_RECIPIENT_PASSPORT_NO", "InvRecipientPassNo"},
            {"RECIPIENT_PASSPORT_DATE", "InvRecipientPassDate"},
            {"CUSTOMER_RECIPIENT_EGN", "InvRecipientEGN"},
            {"PAYMENT_TYPE_NAME", "PaymentType"},
            {"SALE_TOTAL_WOTO_NO_VAT", "SaleTotalWOTO_NoVAT"},
            {"PAYMENT_DATE", "PaymentDate"},
            {"CUSTOMER_NAME", "CustomerName"},
            {"CUSTOMER_VAT_ID", "InvClientVatID"},
            {"HAS_ARTICLES_WITHOUT_VAT", "HasNonVatArticles"},
            {"INVOICE_NO_VAT_REASON", "InvoiceNoVatReason"}};
        TParams Header;
        for (const auto& [Column, Name] : Columns)
            Header.emplaceBack(
                Column,
                std::ranges::find(Report.UserVariables, Name, &TDVReport::TUserVariable::Name)->Value());
        ValueIn(Header, "INVOICE_NO") = Document<TSale>().InvoiceNo().toLongLong();
        AddTable("SaleHeaderData", {Header});
    }
};

// The fund's prescriptions and those of controlled drugs count in the smallest unit.
template <bool IsOfFund, int Copies>
class TBlankInvoiceReportData : public TSalePrintout {
    void DataModuleCreate() override
    {
        const auto& Sale = Document<TSaleDocument>();
        QList<TParams> Rows;
        for (const TSaleLine* Line : Sale.Lines())
            for (const TLotPart* Part : Line->Parts()) {
                TParams Row = RowOf(Sale, {*Line, *Part, Line->Article.AtomicMeasureName(),
                                           Part->GivenQuantity(), double(Part->GivenQuantity()),
                                           Line->PrintedTotal(*Part), Part->Row().Gross});
                Rows.append(Row + TParams{{"MEASURE_UNIT_PRICE", ValueIn(Row, "MEASURE_PRICE_NO_VAT")},
                                          {"MEASURE_UNIT_PRICE_INCL_TO",
                                           ValueIn(Row, "MEASURE_PRICE_NO_VAT_INCL_TO")},
                                          {"TOTAL_NO_VAT", ValueIn(Row, "TOTAL_PRICE_NO_VAT")},
                                          {"TOTAL_INCL_VAT", ValueIn(Row, "TOTAL_PRICE_INCL_VAT")},
                                          {"TOTAL_NO_VAT_NO_TO", ValueIn(Row, "TOTAL_PRICE_NO_VAT_NO_TO")}});
            }
        AddItems(IsOfFund ? "PrescriptionItems" : "DrugSaleItems", Rows, Sale, InvoiceTotals(Sale));
        AddSale(Sale);
        AddCopies(Copies);
        if (IsOfFund)
            AddValues({{"PrescriptionNo", Sale.property("PrescriptionNo")},
                       {"PrescriptionIsTaxed", Sale.IsTaxed()}});
    }
};

} // namespace

void RegisterSaleInvoices()
{
    RegisterReportDataClassNoParams<TDirectSaleReportData>("Директна продажба");
    RegisterReportDataClassNoParams<TDirectSaleReportData07>("Директна продажба 07");
    RegisterReportDataClassNoParams<TBlankInvoiceReportData<true, 0>>("Рецепта");
    RegisterReportDataClassNoParams<TBlankInvoiceReportData<true, 1>>("Рецепта 07");
    RegisterReportDataClassNoParams<TBlankInvoiceReportData<false, 0>>(
        "Директна продажба - рецепта наркотични в-ва");
    RegisterReportDataClassNoParams<TBlankInvoiceReportData<false, 1>>(
        "Директна продажба - рецепта наркотични в-ва 07");
}
