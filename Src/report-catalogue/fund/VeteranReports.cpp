#include "Src/core/CutoverDates.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-reporting/veterans/VeteranReport.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/reports/layouts/AmountInWords.h"
#include "Src/reports/ReportClasses.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

Currency WithoutSign(Currency Amount)
{
    return std::max(Amount, -Amount);
}

// The invoice to the fund for veterans' medicines, or the note that corrects it.
class TVeteranInvoiceReport : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Printed = Document<TVeteranReportDocument>();
        const TAppGeneralOptions& G = *GeneralOptions;
        AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");
        AddQuery("RZOK_InvoiceData", "SELECT * FROM RZOK WHERE ID = :ID",
                 {{"ID", G.PHARMACY_NO().left(2).toInt()}});

        const TAccDocument& Own = Printed.AccDoc;
        const bool IsInvoice = Own.CorDocID().isNull();
        TVeteranReportDocument Corrected;
        if (!IsInvoice)
            Corrected.LoadOfDocument(Own.CorDocID().toInt());
        const TVeteranReportDocument& Invoice = IsInvoice ? Printed : Corrected;
        AddValues({{"IsInvoice", FlagText(IsInvoice)},
                   {"IsCredit", FlagText(Own.TotalPrice() < Currency())},
                   {"InvoiceNo", Invoice.AccDoc.InvoiceNo()},
                   {"InvoiceDate", Invoice.AccDoc.InvoiceDate()},
                   {"CorInvoiceNo", IsInvoice ? QVariant() : Own.InvoiceNo()},
                   {"CorInvoiceDate", IsInvoice ? QVariant() : Own.InvoiceDate()},
                   {"TotalPriceNoVat", WithoutSign(Own.TotalPriceNoVat())},
                   {"TotalPrice", WithoutSign(Own.TotalPrice())},
                   {"TotalVat", WithoutSign(Own.TotalVat())},
                   {"TotalSpoken", AmountInWords(WithoutSign(Own.TotalPrice()))},
                   {"DocType", Own.DocType()},
                   {"StartDate", Printed.StartDate()},
                   {"EndDate", Printed.EndDate()},
                   {"RZOKVeteranContractNo", Invoice.AccDoc.ContractNo()},
                   {"RZOKVeteranContractDate", Invoice.AccDoc.ContractDate()},
                   {"RZOKWarSufferedContractNo", Invoice.AccDoc.ContractNo()},
                   {"RZOKWarSufferedContractDate", Invoice.AccDoc.ContractDate()},
                   {"NZOKShowVatIDInVeteranInvoices", FlagText(G.NZOKShowVatIDInVeteranInvoices())},
                   {"CompanyNZOKBankName", G.CompanyNZOKBankName()},
                   {"CompanyNZOKBankBranch", G.CompanyNZOKBankBranch()},
                   {"CompanyNZOKIBANBankCode", G.CompanyNZOKIBANBankCode()},
                   {"CompanyNZOKIBANBankAccount", G.CompanyNZOKIBANBankAccount()}});
        AddItems(Own);
        AddCounts(Invoice.AccDoc);
    }

    // Lines of one name are one on paper.
    void AddItem(const TAccDocument& Of, const QString& Name, const QString& Suffix)
    {
        Currency Price, Net, Total;
        int Quantity = 0;
        for (const TAccDocumentItem& Item : Of.Items) {
            if (Item.ITEM_NAME().compare(Name, Qt::CaseInsensitive) != 0)
                continue;
            Quantity = Item.ITEM_QUANTITY();
            Price += Item.ITEM_PRICE();
            Net += Item.ITEM_TOTAL_NO_VAT();
            Total += Item.ITEM_TOTAL();
        }
        const bool Has = Quantity > 0;
        const int Sign = Of.TotalPrice() < Currency() ? -1 : 1; // the lines add up to the total, which has none
        AddValues({{"ItemName" + Suffix, Has ? QVariant(Name) : QVariant("")},
                   {"ItemQuantity" + Suffix, Has ? QVariant(Quantity) : QVariant("")},
                   {"ItemPrice" + Suffix, Has ? QVariant(Price * Sign) : QVariant("")},
                   {"ItemTotalNoVat" + Suffix, Has ? QVariant(Net * Sign) : QVariant("")},
                   {"ItemTotal" + Suffix, Has ? QVariant(Total * Sign) : QVariant("")}});
    }

    void AddItems(const TAccDocument& Of)
    {
        const bool IsOfVeterans = Of.DocType() == vtVeterans;
        const bool IsDetailed = !IsOfVeterans && !Of.FindItemByName(InvalidsItem);
        AddItem(Of, Of.Items.Count() > 0 ? Of.Items[0].ITEM_NAME() : QString(), "");
        AddItem(Of, IsOfVeterans ? QString("-") : IsDetailed ? LightInvalidsItem : InvalidsItem, "2");
        AddItem(Of, IsOfVeterans ? QString("-") : SufferersItem, "3");
        AddItem(Of, IsDetailed ? HeavyInvalidsItem : QString("-"), "4");
        AddValues({{"IsVIDetailed", FlagText(IsDetailed)}});
    }

    void AddCounts(const TAccDocument& Invoice)
    {
        const auto Count = [&](const QString& Name) {
            int Prescriptions = 0;
            for (const TAccDocumentItem& Item : Invoice.Items)
                if (Item.ITEM_NAME().compare(Name, Qt::CaseInsensitive) == 0)
                    Prescriptions += Item.PRESCRIPTIONS();
            return Prescriptions;
        };
        AddValues({{"PrescriptionsCount", Count(VeteransItem)},
                   {"PrescriptionsCount2", Count(LightInvalidsItem)},
                   {"PrescriptionsCount3", Count(SufferersItem)},
                   {"PrescriptionsCount4", Count(HeavyInvalidsItem)}});
    }
};

// The medicines behind an invoice, or those that the fund has refused since. The caller's document has the
// period, and whose they are.
class TVeteranSpecificationReport : public TCatalogueReport {
public:
    explicit TVeteranSpecificationReport(bool IsCorrection) : FIsCorrection(IsCorrection) {}

private:
    void DataModuleCreate() override
    {
        const auto& Period = Document<TVeteranReportDocument>();
        const auto Whose = EVeterans(Period.AccDoc.DocType());
        const TVeteransClaim Claim(Transaction(), Whose, Period.StartDate(), Period.EndDate(),
                                   FIsCorrection ? TFundClaim::OnlyStorned : TFundClaim::Claimed);
        const bool IsOld = Whose != vtVeterans && Period.StartDate() < CutoverDate20130401;
        AddRows("DBSpecVeterani", IsOld ? Claim.RowsByPatients() : Claim.Rows());

        const TAppGeneralOptions& G = *GeneralOptions;
        const TVeteransClaim::TSum Sum = Claim.Sum();
        const bool IsOfVeterans = Whose == vtVeterans;
        AddValues({{"StartDate", Period.StartDate()},
                   {"EndDate", Period.EndDate()},
                   {"IsCorrection", FlagText(FIsCorrection)},
                   {"TipRecepta", int(Whose)},
                   {"CompanyName", G.NAME()},
                   {"PharmacyName", G.PHARMACY_NAME()},
                   {"TavorRZOKCode", G.PHARMACY_NO().left(2)},
                   {"TavorCode", G.PHARMACY_NO()},
                   {"UpravitelName", G.MANAGER_NAME()},
                   {"PrescriptionsCount", Sum.Prescriptions},
                   {"PatientsCount", Sum.Patients},
                   {"ReimbursationTotal", Sum.State},
                   {"ReimbursationTotalNoVat",
                    ToCents(G.UseNZOKReimbVatSumCalcType2() ? Sum.State / 1.2 : Sum.StateNoVAT)},
                   {"ReimbursationTotalText", "/" + AmountInWords(Sum.State) + "/"},
                   {"RZOKWarSufferedContractNo",
                    IsOfVeterans ? G.RZOKVeteranContractNo() : G.RZOKWarSufferedContractNo()},
                   {"RZOKWarSufferedContractDate",
                    IsOfVeterans ? G.RZOKVeteranContractDate() : G.RZOKWarSufferedContractDate()}});
    }

    const bool FIsCorrection;
};

} // namespace

void RegisterVeteranReports()
{
    RegisterReportDataClassNoParams<TVeteranInvoiceReport>("Фактура - ветерани");
    for (const bool IsCorrection : {false, true})
        for (const auto& [Whose, First] : {std::pair(vtVeterans, CutoverDate20130401),
                                           {vtInvalidsAndSufferers, CutoverDate20130401},
                                           {vtInvalidsAndSufferers, CutoverDate20130401.addDays(-1)}})
            RegisterReportDataClassInfo(
                VeteranSpecificationTitle(Whose, IsCorrection, First),
                {[=] { return std::make_unique<TVeteranSpecificationReport>(IsCorrection); }, {}});
}
