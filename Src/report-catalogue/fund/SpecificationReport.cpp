#include "Src/core/ProgramClock.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/report-catalogue/fund/ChosenMedicines.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/report-catalogue/fund/Specification.h"
#include "Src/reports/layouts/AmountInWords.h"
#include "Src/reports/ReportClasses.h"
#include "Src/reports/ReportParameters.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

struct TSpecificationForm {
    const char* Name;
    TOt4etPoNZOKDialog::EKind Kind;
    bool IsCorrection = false;
    bool ByArticles = false; // a row for each medicine, not for each prescription
};

const TSpecificationForm SpecificationForms[] = {
    {"Отчет по НЗОК", TOt4etPoNZOKDialog::OldForm},
    {"Отчет по НЗОК (от 01.06.2009 г.)", TOt4etPoNZOKDialog::NewForm},
    {"Отчет по НЗОК (само чужденци от 01.06.2009 г.)", TOt4etPoNZOKDialog::ForeignersOnly},
    {"Отчет по НЗОК (от 01.04.2016 г.)", TOt4etPoNZOKDialog::NewForm, false, true},
    {"Коригираща спецификация", TOt4etPoNZOKDialog::NewForm, true},
    {"Коригираща спецификация (само чужденци)", TOt4etPoNZOKDialog::ForeignersOnly, true},
    {"Коригираща спецификация (от 01.04.2016 г.)", TOt4etPoNZOKDialog::NewForm, true, true},
};

// The period and the documents that the specification belongs to: as RunNZOKSpecification found them, or only
// the period, which the user is asked for.
struct TSpecificationParameters : TDVReportTempData {
    explicit TSpecificationParameters(const TSpecificationForm& Form) : Dialog(Form.Kind) {}

    void Create() override
    {
        const QDate Today = N18Date();
        Documents.InvoiceDate = Documents.ContractDate = Documents.CorInvoiceDate = Today;
        if (!IsNZOKSpecificationRunning) {
            Ask(Dialog);
            return;
        }
        const auto Given = [](const char* Name) { return SharedReportParameters().GetParameterValue(Name); };
        Dialog.StartDate = Given("StartDate").toDate();
        Dialog.EndDate = Given("EndDate").toDate();
        Dialog.UseStornedPrescriptionItems = Given("UseStornedPrescriptionItems").toString() == "T";
        Documents = {.InvoiceNo = Given("NZOKInvoiceNo").toString(),
                     .ContractNo = Given("CompanyContractNo").toString(),
                     .CorInvoiceNo = Given("NZOKCorInvoiceNo").toString(),
                     .PharmacyNo = Given("NZOKPharmacyNo").toString(),
                     .InvoiceDate = Given("NZOKInvoiceDate").toDate(),
                     .ContractDate = Given("CompanyContractDate").toDate(),
                     .CorInvoiceDate = Given("NZOKCorInvoiceDate").toDate()};
    }

    TOt4etPoNZOKDialog Dialog;
    TFundInvoiceData Documents;
};

// What a part of the specification comes to, in whole cents.
struct TSpecificationTotals {
    Currency Sale, Fund, SaleNoVAT, FundNoVAT, SaleVAT, FundVAT, Fees;
    int FullyPaid = 0;

    explicit TSpecificationTotals(const TClaimSums& Sums)
        : Sale(ToCents(Sums.Paid)),
          Fund(ToCents(Sums.Fund)),
          SaleNoVAT(ToCents(Sums.PaidNoVAT)),
          FundNoVAT(
              ToCents(GeneralOptions->UseNZOKReimbVatSumCalcType2() ? Sums.Fund / 1.2 : Sums.FundNoVAT)),
          SaleVAT(Sale - SaleNoVAT),
          FundVAT(Fund - FundNoVAT),
          Fees(Sums.Fees),
          FullyPaid(Sums.FullyPaid)
    {}
};

// A form without any row is printed with a row of zeros. In its columns of money stands either what a
// medicine comes to or what a prescription does (TOTAL_).
void AddZeros(TDataSet& Rows)
{
    Rows.Append();
    int Field = 0;
    for (const TFieldDef& Each : Rows.FieldDefs()) {
        switch (Each.Type) {
        case TFieldType::Integer:
        case TFieldType::Float:
            Rows.SetValue(Field, 0);
            break;
        case TFieldType::Currency:
            if (!Each.Name.startsWith("TOTAL_"))
                Rows.SetValue(Field, Currency());
            break;
        default:
            break;
        }
        ++Field;
    }
    Rows.Post();
}

class TSpecificationReport : public TCatalogueReport {
public:
    explicit TSpecificationReport(const TSpecificationForm& Form) : FForm(Form) {}

private:
    void DataModuleCreate() override
    {
        const auto& P = Parameters<TSpecificationParameters>();
        const TOt4etPoNZOKDialog& Chosen = P.Dialog;
        FClaim = ReadClaim(Transaction(), Chosen.StartDate, Chosen.EndDate,
                           FForm.IsCorrection                     ? TFundClaim::OnlyStorned
                           : Chosen.UseStornedPrescriptionItems() ? TFundClaim::WithStorned
                                                                  : TFundClaim::Claimed,
                           IsNZOKSpecificationExtended ? TFundClaim::Whole : TFundClaim::AsReported);
        if (FForm.Kind == TOt4etPoNZOKDialog::OldForm)
            AddWhole(Chosen);
        else
            AddParts(Chosen);
        AddHeader(P);
    }

    std::unique_ptr<TDataSet> Rows(const TFundClaim::TWhich& Which) const
    {
        if (FForm.ByArticles)
            return FClaim->ByArticles(Which);
        auto Rows = FClaim->SpecificationRows(Which);
        if (FForm.Kind == TOt4etPoNZOKDialog::ForeignersOnly)
            Rows->SortBy("PATIENT_EU_FIRST_NAME;PATIENT_EU_MIDDLE_NAME;PATIENT_EU_LAST_NAME;PATIENT_EU_ID;"
                         "PRESCRIPTION_NO;SALE_ID;IS_DETAIL desc;MIN_SALE_ITEM_ID");
        return Rows;
    }

    void AddWhole(const TOt4etPoNZOKDialog& Chosen)
    {
        AddRows("DBOt4etPoNZOK", Rows(Chosen.Listed()));
        AddTotals(TSpecificationTotals(FClaim->Sums(Chosen.Listed())));
        AddValues({{"TipRecepta", Chosen.PrescriptionType()}, {"PrescriptionTypeName", Chosen.Filters}});
    }

    void AddParts(const TOt4etPoNZOKDialog& Chosen)
    {
        auto First = Rows(Chosen.Listed(1)), Second = Rows(Chosen.Listed(2));
        if (First->IsEmpty() && Second->IsEmpty())
            AddZeros(*Second);
        if (First->IsEmpty())
            AddZeros(*First);
        AddRows("DBOt4etPoNZOK", std::move(First));
        AddRows("DBOt4etPoNZOK2", std::move(Second));

        TClaimSums Sums = FClaim->Sums(Chosen.Listed(1));
        const TClaimSums Devices = FClaim->Sums(Chosen.Listed(2));
        AddValues({{"PrescrCount1", Sums.Prescriptions},
                   {"TPA2PrescrCount", FClaim->Sums(Chosen.Listed()).Prescriptions}});
        const TSpecificationTotals One(Sums), Two(Devices);
        AddTotals(One);
        AddTotals(Two, {}, "2");
        TSpecificationTotals Both(Sums += Devices);
        Both.SaleVAT = One.SaleVAT + Two.SaleVAT;
        Both.FundVAT = One.FundVAT + Two.FundVAT;
        AddTotals(Both, "TPA2");
    }

    void AddTotals(const TSpecificationTotals& Of, const QString& Prefix = {}, const QString& Suffix = {})
    {
        const auto Add = [&](const char* Name, const QVariant& Value) {
            AddValues({{Prefix + Name + Suffix, Value}});
        };
        const auto AddWithWords = [&](const QString& Name, Currency Amount) {
            AddValues({{Prefix + Name + Suffix, Amount},
                       {Prefix + Name + "Text" + Suffix, AmountInWords(ToCents(Amount))}});
        };
        AddWithWords("SaleTotal", Of.Sale);
        AddWithWords("ReimbursationTotal", Of.Fund);
        AddWithWords("ReimbursationTotalIncNZOKBonusFixedAmount", Of.Fund + Of.Fees);
        Add("SaleTotalNoVat", Of.SaleNoVAT);
        Add("ReimbursationTotalNoVat", Of.FundNoVAT);
        Add("SaleTotalVAT", Of.SaleVAT);
        Add("ReimbTotalVAT", Of.FundVAT);
        Add("FullyPaidCount", Of.FullyPaid);
        Add("TotalNZOKBonusFixedAmount", Of.Fees);
    }

    void AddHeader(const TSpecificationParameters& P)
    {
        const TAppGeneralOptions& G = *GeneralOptions;
        const Currency Fee = G.GetNHIFBonusAmount(P.Dialog.StartDate);
        AddValues({{"StartDate", P.Dialog.StartDate},
                   {"EndDate", P.Dialog.EndDate},
                   {"CompanyName", G.NAME()},
                   {"CompanyBulstat", G.BULSTAT()},
                   {"CompanyVatID", G.VAT_ID()},
                   {"PharmacyName", G.PHARMACY_NAME()},
                   {"UpravitelName", G.MANAGER_NAME()},
                   {"TavorRZOKCode", G.PHARMACY_NO().left(2)},
                   {"TavorCode", P.Documents.PharmacyNo.isEmpty() ? G.PHARMACY_NO() : P.Documents.PharmacyNo},
                   {"SpecPartNo", 0},
                   {"SpecialReportingFlag", IsNZOKSpecificationExtended ? 1 : 0},
                   {"IsCorrection", FlagText(FForm.IsCorrection)},
                   {"IsForForeigners", FlagText(FForm.Kind == TOt4etPoNZOKDialog::ForeignersOnly)},
                   {"NZOKBonusFixedAmount", Fee},
                   {"TPA2NZOKBonusFixedAmount", Fee},
                   {"IncludeNZOKBonusFixedAmountOfDrugsToTotalValueOfDrugsInSpecAndShowIt",
                    FlagText(G.IncludeIsFullyPaidDrugsToTotalValueOfDrugsInSpecAndShowIt())},
                   {"CompanyContractNo", P.Documents.ContractNo},
                   {"CompanyContractDate", P.Documents.ContractDate},
                   {"NZOKInvoiceNo", P.Documents.InvoiceNo},
                   {"NZOKInvoiceDate", P.Documents.InvoiceDate},
                   {"NZOKCorInvoiceNo", P.Documents.CorInvoiceNo},
                   {"NZOKCorInvoiceDate", P.Documents.CorInvoiceDate}});
        for (const char* Setting :
             {"SpecMasterPharmacistName", "SpecMasterPharmacistUIN", "SpecDistrict", "SpecMunicipality",
              "SpecCity", "SpecStreet", "SpecStreetNo", "SpecResidentialArea", "SpecBlock", "SpecEntrance",
              "SpecFloor", "SpecApartment", "CompanyNZOKBankName", "CompanyNZOKBankBranch",
              "CompanyNZOKIBANBankCode", "CompanyNZOKIBANBankAccount"})
            AddValues({{Setting, G.property(Setting)}});
    }

    const TSpecificationForm& FForm;
    std::optional<TFundClaim> FClaim;
};

} // namespace

void RegisterSpecifications()
{
    for (const TSpecificationForm& Form : SpecificationForms)
        RegisterReportDataClassInfo(Form.Name,
                                    {[&Form] { return std::make_unique<TSpecificationReport>(Form); },
                                     [&Form] { return std::make_unique<TSpecificationParameters>(Form); }});
}
