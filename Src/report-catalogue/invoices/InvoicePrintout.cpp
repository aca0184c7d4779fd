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

// Rounds the amounts to cents so that they come to this sum. A cent that is missing or too much goes to those
// that were nearest to being rounded the other way.
void RoundToSum(const QList<QVariant*>& Amounts, Currency Sum)
{
    constexpr Currency Cent = Currency::FromUnits(100);
    std::vector<std::pair<Currency, QVariant*>> Rounded; // with what the rounding took off
    Currency Missing = Sum;
    for (QVariant* Amount : Amounts)
        if (const auto Exact = Amount->value<Currency>(); !Exact.IsZero()) { // what is free stays so
            *Amount = ToCents(Exact);
            Missing -= ToCents(Exact);
            Rounded.emplace_back(Exact - ToCents(Exact), Amount);
        }
    const Currency Step = Missing < 0 ? -Cent : Cent;
    std::ranges::stable_sort(Rounded, [=](const auto& One, const auto& Other) {
        return Step < 0 ? One.first < Other.first : One.first > Other.first;
    });
    for (size_t At = 0; !Rounded.empty() && (Missing <= -Cent || Missing >= Cent); ++At) {
        QVariant& Amount = *Rounded[At % Rounded.size()].second;
        Amount = Amount.value<Currency>() + Step;
        Missing -= Step;
    }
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
    const double Kept =
        Sale.DiscountMethod() == dmMathematical ? 1 - Row.Discount / 100 : 1 / (1 + Row.Discount / 100);
    const double WithVAT = 1 + Row.VAT / 100;
    const Currency Net = WithoutVAT(Sold.Amount, Row.VAT), GrossNet = WithoutVAT(Sold.Gross, Row.VAT);
    const Currency Charged = Net / Sold.Count;
    const bool IsDiscounted = Kept <= 0 || IsLeftOf(Sold.Gross, Kept, Sold.Amount);
    const Currency Listed =
        IsDiscounted ? Currency(Sold.Gross.ToDouble() / Sold.Count / WithVAT) : Charged / Kept;
    const QVariantList Lot =
        GetQueryValue(R"(SELECT L.CERTIFICATE_NO, L.CERTIFICATE_DATE, P.EXPIRY_DATE, I.INVOICED_NAME
                         FROM DELIVERY_ITEM L
                         INNER JOIN PARCEL P ON P.ID = L.PARCEL_ID
                         LEFT JOIN SALE_ITEM I ON I.ID = :ITEM
                         WHERE L.ID = :ID)",
                      {{"ID", Sold.Part.DeliveryItemID}, {"ITEM", Sold.Part.ID}})
            .toList();
    const QString InvoicedName = Lot.value(3).toString();
    return {{"ARTICLE_ID", Sold.Line.Article.ID()},
            {"ARTICLE_NAME", InvoicedName.isEmpty() ? Sold.Line.Article.CYR_NAME() : InvoicedName},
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

void TInvoicePrintout::RoundNet(QList<TParams>& Rows, const TSaleDocument& Sale, const TInvoiceTotals& Totals)
{
    const auto NetOf = [&](const auto& IsMeant) {
        QList<QVariant*> Net;
        for (TParams& Row : Rows)
            if (IsMeant(ValueIn(Row, "VAT").toDouble()))
                Net.append(&ValueIn(Row, "TOTAL_PRICE_NO_VAT"));
        return Net;
    };
    if (Sale.Discount() != 0) // the tax bases are after the discount, the rows before it
        return RoundToSum(NetOf([](double) { return true; }), Totals.Net);
    for (const TInvoiceTotalsVATGroupInfo& Group : Totals.Groups.Groups())
        RoundToSum(NetOf([&](double VAT) { return std::abs(VAT - Group.VATRate) < 0.001; }), Group.TaxBase);
}

TMemTable& TInvoicePrintout::AddItems(const QString& Pipeline, QList<TParams> Rows, const TSaleDocument& Sale,
                                      const TInvoiceTotals& Totals)
{
    if (Rows.isEmpty())
        throw EError("Документът няма позиции и не може да бъде отпечатан.");
    RoundNet(Rows, Sale, Totals);
    TMemTable& Table = AddTable(Pipeline, Rows);
    Report.AddPipeline("Items", Table);

    Currency RowsTotal;
    for (TParams& Row : Rows)
        RowsTotal += ValueIn(Row, "TOTAL_PRICE_INCL_VAT").value<Currency>();
    const TTwoColumnsDataContainer Text = GetTotalsText(Sale, Totals);
    AddValues({{"TO", Sale.Discount()},
               {"SaleTotalWithoutTO", RowsTotal},
               {"VATPercent", StandardVAT},
               {"VAT", Totals.VAT()},
               {"VATSpoken", AmountInWords(Totals.VAT())},
               {"SaleTotal", Totals.Total},
               {"SaleTotalSpoken", AmountInWords(Totals.Total)},
               {"SaleTotalWOTO_NoVAT", Totals.TaxBase},
               {"TotalsDataPart1", Text.Left.join('\n')},
               {"TotalsDataPart2", Text.Right.join('\n')}});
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
