#include "Src/report-catalogue/invoices/Invoices.h"

#include "Platform/data/MemTable.h"
#include "Platform/values/Format.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/documents/FundInvoice.h"
#include "Src/nzok-reporting/documents/FundInvoiceContext.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/report-catalogue/invoices/FundPapers.h"
#include "Src/reports/layouts/AmountInWords.h"
#include "Src/reports/ReportClasses.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

using TClaimedPrescription = TFundClaim::TPrescription;

// The prescriptions of one line of the invoice.
struct TInvoicedKind {
    const char* Pipeline;
    bool (*Has)(const TClaimedPrescription& P);
    bool IsInTotal = true; // the others tell what the second is made of
};

const TInvoicedKind InvoicedKinds[] = {
    {"NormalniObshto", [](const TClaimedPrescription& P) { return !P.IsFree() && P.ProtocolType <= 1; }},
    {"ProtokoliObshto", [](const TClaimedPrescription& P) { return !P.IsFree() && P.ProtocolType > 1; }},
    {"ZhivotospasObshto", [](const TClaimedPrescription& P) { return P.IsFree(); }},
    {"ProtokoliSpec", [](const TClaimedPrescription& P) { return !P.IsFree() && P.ProtocolType == 4; },
     false},
    {"ProtokoliNZOK",
     [](const TClaimedPrescription& P) {
         return !P.IsFree() && (P.ProtocolType == 2 || P.ProtocolType == 3);
     },
     false},
};

// The pharmacy's invoice to the fund for a half-month, or its financial
// report, as the pharmacy is set up. Both are computed from the claim of that
// period, and include what the fund has refused since: notes take that back.
class TInvoiceNZOKReportData : public TCatalogueReport {
protected:
    void DataModuleCreate() override
    {
        TQuery& Invoice = AddQuery("RZOK_InvoiceData", R"(
            SELECT I.*, R.NAME, R.CITY, R.ADDRESS, R.MOL
            FROM RZOK_INVOICE I
            LEFT JOIN RZOK R ON R.ID = I.RZOK_ID
            WHERE I.ID = :ID)",
                                   {{"ID", Document<TFundInvoiceContext>().ID}});
        Invoice.Open();
        if (Invoice.IsEmpty())
            throw EError("Документът към НЗОК вече не съществува. Издайте го отново.");
        AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");

        FPatients = ReportsWithInvoices() ? EPatients::All : PatientsOf(Invoice["INVOICE_NO"].AsInt64());
        const QDate First = Invoice["PERIOD_START"].AsDate();
        const TFundClaim Claim(Transaction(), First, Invoice["PERIOD_END"].AsDate(), TFundClaim::WithStorned,
                               TFundClaim::AsReported);
        AddHeader(Invoice, First);
        AddValues({{"PrescriptionCount", Claim.Sums(TFundClaim::Of(0, FPatients)).Prescriptions}});
        if (ReportsWithInvoices())
            AddKinds(Claim, Invoice);
        else
            AddReport(Claim, First);
    }

    virtual void AddReport(const TFundClaim& Claim, QDate First)
    {
        AddAmounts({}, Claim.Sums(TFundClaim::Of(0, FPatients)), First);
    }

    // Adds the amounts of a financial report, each also in words.
    void AddAmounts(const QString& Prefix, const TClaimSums& Sums, QDate First)
    {
        const Currency Paid = ToCents(Sums.Paid), Fund = ToCents(Sums.Fund);
        const Currency Others = ToCents(First >= CutoverDate20090601 ? Sums.Fees : Sums.Free);
        const std::pair<const char*, Currency> Amounts[] = {
            {"Patient", Paid - Fund}, {"Reimbursement", Fund},        {"IsFree", Others},
            {"Paid", Paid},           {"OwnedByRZOK", Fund + Others}, {"Sales", Paid + Others}};
        for (const auto& [Name, Amount] : Amounts)
            AddValues({{Prefix + "FinOtchetTotal" + Name, Amount},
                       {Prefix + "FinOtchetTotal" + Name + "Spoken", AmountInWords(Amount)}});
        AddValues({{Prefix + "PrescriptionCount", Sums.Prescriptions}});
    }

    EPatients FPatients = EPatients::All;

private:
    void AddHeader(TDataSet& Invoice, QDate First)
    {
        AddValues(FundPaperValues(Invoice));
        AddValues({{"FinOtchetType", GetNZOKFinReportType()},
                   {"IsNewTypeFinInvoice", FlagText(First >= CutoverDate20090601)},
                   {"IsBefore2013", FlagText(First < CutoverDate20130101)}});
    }

    void AddKinds(const TFundClaim& Claim, TDataSet& Invoice)
    {
        Currency Net, Total;
        for (const TInvoicedKind& Kind : InvoicedKinds) {
            const TClaimSums Sums = Claim.Sums(
                [&](const TClaimedPrescription& P, const TFundClaim::TLine&) { return Kind.Has(P); });
            const Currency KindNet = ToCents(Sums.FundNoVAT + Sums.FreeNoVAT),
                           KindTotal = ToCents(Sums.Fund + Sums.Free);
            using enum TFieldType;
            auto Row = std::make_unique<TMemTable>(TFieldDefs{{"PRESCRIPTION_COUNT", Integer},
                                                              {"TOTAL", TFieldType::Currency},
                                                              {"TOTAL_NO_VAT", TFieldType::Currency}});
            Row->Open();
            Row->AppendRow({Sums.Prescriptions, KindTotal, KindNet});
            Row->First();
            AddRows(Kind.Pipeline, std::move(Row));
            if (Kind.IsInTotal) {
                Net += KindNet;
                Total += KindTotal;
            }
        }
        AddValues({{"VsichkoBezDDS", Net},
                   {"Vsichko", Total},
                   {"VsichkoSDumi", AmountInWords(Total)},
                   {"IzplateniReceptiText", PaidPrescriptionsText(Invoice)}});
    }
};

// Since May 2014 the financial report has a page for medicines and one for medical devices.
class TInvoiceNZOKNewReportData : public TInvoiceNZOKReportData {
    void AddReport(const TFundClaim& Claim, QDate First) override
    {
        TInvoiceNZOKReportData::AddReport(Claim, First);
        AddQuery("PageData", "SELECT 1 PAGE_NO FROM RDB$DATABASE UNION ALL SELECT 2 FROM RDB$DATABASE");
        for (const int Part : {1, 2})
            AddAmounts(QString("P%1").arg(Part), Claim.Sums(TFundClaim::Of(Part, FPatients)), First);
    }
};

} // namespace

TParams FundPaperValues(TDataSet& Invoice)
{
    const TAppGeneralOptions& G = *GeneralOptions;
    return {{"CompanyIsTaxRegistered", FlagText(Invoice["IS_TAXED"].AsBoolean())},
            {"UseNZOKFinOt4et1And4Equal", FlagText(G.NZOKUseFinOt4et1And4EqualValues())},
            {"NZOKInvoiceNoFormatted", FlagText(IsNZOKInvoiceNoFormatted())},
            {"CompanyNZOKBankName", G.CompanyNZOKBankName()},
            {"CompanyNZOKBankBranch", G.CompanyNZOKBankBranch()},
            {"CompanyNZOKIBANBankCode", G.CompanyNZOKIBANBankCode()},
            {"CompanyNZOKIBANBankAccount", G.CompanyNZOKIBANBankAccount()}};
}

QString PaidPrescriptionsText(TDataSet& Invoice)
{
    const auto Day = [&](const char* Column) {
        return FormatDateTime("dd.mm.yyyy", Invoice[Column].AsDate());
    };
    return Format(
        "Изпълнени рецепти за отпуснати лекарствени средства на %s съгласно чл. 1 от договор №%s/%s "
        "и чл. 33 от НРД %d на аптека рег.№ %s за периода %s - %s.",
        {Invoice["NAME"].AsString(), Invoice["CONTRACT_NO"].AsString(), Day("CONTRACT_DATE"),
         Invoice["CONTRACT_DATE"].AsDate().year(), GeneralOptions->PHARMACY_NO(), Day("PERIOD_START"),
         Day("PERIOD_END")});
}

void RegisterFundInvoices()
{
    RegisterReportDataClassNoParams<TInvoiceNZOKReportData>("Фактура към НЗОК");
    RegisterReportDataClassNoParams<TInvoiceNZOKNewReportData>("Фактура към НЗОК след 01052014");
}
