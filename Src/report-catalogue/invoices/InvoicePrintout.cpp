#include "Src/report-catalogue/invoices/InvoicePrintout.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Users.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/reports/layouts/AmountInWords.h"

namespace {

TFieldType FieldTypeOf(const QVariant& Value)
{
    static const QHash<int, TFieldType> Types{
        {QMetaType::Int, TFieldType::Integer},       {QMetaType::LongLong, TFieldType::LargeInt},
        {QMetaType::Double, TFieldType::Float},      {qMetaTypeId<Currency>(), TFieldType::Currency},
        {QMetaType::Bool, TFieldType::Boolean},      {QMetaType::QDate, TFieldType::Date},
        {QMetaType::QDateTime, TFieldType::DateTime}};
    return Types.value(Value.typeId(), TFieldType::String);
}

// Whether an amount is what a discount leaves of another, but for its rounding to cents.
bool IsLeftOf(Currency Gross, double Kept, Currency Amount)
{
    return std::abs((Gross * Kept - Amount).ToDouble()) <= 0.01;
}

} // namespace

TParams TInvoicePrintout::RowOf(const TSaleDocument& Sale, const TInvoiced& Sold)
{
    const TItemRow Row = Sold.Part.Row();
    const double Kept = Sale.DiscountMethod() == 1 ? 1 - Row.Discount / 100 : 1 / (1 + Row.Discount / 100);
    const double WithVAT = 1 + Row.VAT / 100;
    const Currency Net = WithoutVAT(Sold.Amount, Row.VAT), GrossNet = WithoutVAT(Sold.Gross, Row.VAT);
    const Currency Charged = Net / Sold.Count;
    const bool IsDiscounted = Kept <= 0 || IsLeftOf(Sold.Gross, Kept, Sold.Amount);
    const Currency Listed =
        IsDiscounted ? Currency(Sold.Gross.ToDouble() / Sold.Count / WithVAT) : Charged / Kept;
    const QVariantList Lot = GetQueryValue(R"(SELECT L.CERTIFICATE_NO, L.CERTIFICATE_DATE, P.EXPIRY_DATE
                                              FROM DELIVERY_ITEM L
                                              INNER JOIN PARCEL P ON P.ID = L.PARCEL_ID
                                              WHERE L.ID = :ID)",
                                           {{"ID", Sold.Part.DeliveryItemID}})
                                 .toList();
    return {{"ARTICLE_ID", Sold.Line.Article.ID()},
            {"ARTICLE_NAME", Sold.Line.Article.CYR_NAME()},
            {"MEASURE_NAME", Sold.MeasureName},
            {"QUANTITY", Sold.Quantity},
            {"QUANTITY_AS_FRACTION", Sold.Quantity.toString()},
            {"UNIT_SALE_PRICE_INCL_VAT", Row.UnitSalePrice},
            {"MEASURE_PRICE_NO_VAT", Listed},
            {"MEASURE_PRICE_INCL_VAT", Listed * WithVAT},
            {"DISCOUNT", Row.Discount},
            {"MEASURE_PRICE_NO_VAT_INCL_TO", Charged},
            {"MEASURE_PRICE_INCL_VAT_INCL_TO", Listed * WithVAT * Kept},
            {"TOTAL_PRICE_NO_VAT", Net},
            {"TOTAL_PRICE_INCL_VAT", Sold.Amount},
            {"TOTAL_PRICE_NO_VAT_NO_TO", GrossNet},
            {"PARCEL_NO", Sold.Part.ParcelNo},
            {"VAT", Row.VAT},
            {"EXPIRY_DATE", Lot.value(2).toDate()},
            {"CERTIFICATE_NO", Lot.value(0).toString()},
            {"CERTIFICATE_DATE", Lot.value(1).toDate()}};
}

QVariant& TInvoicePrintout::ValueIn(TParams& Row, const QString& Column)
{
    return std::ranges::find(Row, Column, &TParams::value_type::first)->second;
}

TMemTable& TInvoicePrintout::AddTable(const QString& Pipeline, const QList<TParams>& Rows)
{
    TFieldDefs Fields;
    for (const auto& [Name, Value] : Rows.value(0))
        Fields.push_back({Name, FieldTypeOf(Value)});
    TMemTable& Table = *FTables.emplace_back(std::make_unique<TMemTable>(Fields));
    Table.Open();
    for (const TParams& Row : Rows) {
        QVariantList Values;
        for (const auto& Column : Row)
            Values.append(Column.second);
        Table.AppendRow(Values);
    }
    Report.AddPipeline(Pipeline, Table);
    return Table;
}

TMemTable& TInvoicePrintout::AddItems(const QString& Pipeline, const QList<TParams>& Rows)
{
    if (Rows.isEmpty())
        throw EError("Документът няма позиции и не може да бъде отпечатан.");
    QList<TParams> Printed = Rows;
    Currency
        Net; // with all its decimals: what a row's rounding leaves over goes to the next, and they add up
    for (TParams& Row : Printed) {
        QVariant& RowNet = ValueIn(Row, "TOTAL_PRICE_NO_VAT");
        FRowsTotal += ValueIn(Row, "TOTAL_PRICE_INCL_VAT").value<Currency>();
        Net += RowNet.value<Currency>();
        RowNet = ToCents(Net) - FRowsNet;
        FRowsNet = ToCents(Net);
    }
    TMemTable& Table = AddTable(Pipeline, Printed);
    Report.AddPipeline("Items", Table);
    return Table;
}

void TInvoicePrintout::AddCopies(int BesideOriginal)
{
    QList<TParams> Copies;
    for (int No = 1; No <= 1 + BesideOriginal; ++No)
        Copies.append(
            TParams{{"CopyName", QString(No == 1 ? "О\rР\rИ\rГ\rИ\rН\rА\rЛ" : "")}, {"PageNo", No}});
    AddTable("Copies", Copies);
}

void TInvoicePrintout::AddParties(const TSaleDocument& Sale)
{
    const TCustomer& Customer = Sale.Customer;
    AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");
    AddValues({{"SalesMan", GetUserName(Sale.UserID())},
               {"InvoiceNo", Sale.InvoiceNo()},
               {"InvoiceDate", Sale.InvoiceDate().date()},
               {"CustomerName", Customer.Name()},
               {"InvClientName", Customer.CompanyName()},
               {"InvClientAddress", Customer.CompanyAddress()},
               {"InvClientTel", Customer.Tel()},
               {"InvClientTaxNo", Customer.TaxNo()},
               {"InvClientBulstat", Customer.Bulstat()},
               {"InvClientVatID", Customer.VatID()},
               {"InvClientMOL", Customer.MOL()},
               {"InvRecipientName", Customer.RecipientName()},
               {"InvRecipientPassNo", Customer.RecipientPassportNo()},
               {"InvRecipientPassDate", Customer.RecipientPassportDate().date()},
               {"InvRecipientEGN", Customer.RecipientEGN()},
               {"InvoiceNoVatReason", Customer.InvoiceNoVatReason()},
               {"HasNonVatArticles", Sale.HasZeroVATItems()},
               {"SaleIsTaxed", Sale.IsTaxed()}});
}

void TInvoicePrintout::AddTotals(const TSaleDocument& Sale, const TInvoiceTotals& Totals)
{
    const TTwoColumnsDataContainer Text = GetTotalsText(Sale, Totals);
    AddValues({{"TO", Sale.Discount()},
               {"SaleTotalWithoutTO", FRowsTotal},
               {"VATPercent", StandardVAT},
               {"VAT", Totals.VAT()},
               {"VATSpoken", AmountInWords(Totals.VAT())},
               {"SaleTotal", Totals.Total},
               {"SaleTotalSpoken", AmountInWords(Totals.Total)},
               {"SaleTotalWOTO_NoVAT", Sale.Discount() == 0 ? FRowsNet : Totals.TaxBase},
               {"TotalsDataPart1", Text.Left.join('\n')},
               {"TotalsDataPart2", Text.Right.join('\n')}});
}
