#include "Src/report-catalogue/invoices/Invoices.h"

#include "Src/fiscal/documents/Cents.h"
#include "Src/fiscal/documents/FiscalWords.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/report-catalogue/invoices/FundPapers.h"
#include "Src/reports/layouts/AmountInWords.h"
#include "Src/reports/ReportClasses.h"

namespace {

// A note to the health fund that corrects an invoice or a financial report. The caller's document is a stored
// row of RZOK_COR_INVOICE with its columns as properties; it is printed as it is stored.
class TNZOKCorrectionInvoiceReportData : public TCatalogueReport {
protected:
    void DataModuleCreate() override
    {
        const QObject& Note = Document<QObject>();
        const TParams Key{{"ID", Note.property("RZOK_INVOICE_ID").isValid() ? Note.property("ID") : -1}};
        FNote = &AddQuery("Note", "SELECT * FROM RZOK_COR_INVOICE WHERE ID = :ID", Key);
        FNote->Open();
        if (FNote->IsEmpty())
            throw EError("Известието към НЗОК се отпечатва от своя прозорец, след като е записано.");

        AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");
        const QStringList Types{"NormalniObshto", "ProtokoliObshto", "ZhivotospasObshto"};
        for (int Type = 1; Type <= Types.size(); ++Type)
            AddQuery(Types[Type - 1],
                     QString(R"(SELECT TYPE%1_QUANTITY PRESCRIPTION_COUNT, TYPE%1_PRICE TOTAL_NO_VAT
                                FROM RZOK_COR_INVOICE
                                WHERE ID = :ID)")
                         .arg(Type),
                     Key);
        AddCorrectedDocument();
        AddHeader();
        AddAmounts({}, {}, "Cor");
    }

    // Adds all amounts without their sign, as <Prefix>Type1Price, <Prefix>Type1<Infix>PriceSpoken and so on.
    void AddAmounts(const QString& Prefix, const QString& ColumnPrefix, const QString& Infix = {})
    {
        const auto Of = [&](const char* Column) {
            const Currency Amount = FNote->Field(ColumnPrefix + Column).AsCurrency();
            return std::max(Amount, -Amount);
        };
        const std::pair<const char*, Currency> Amounts[] = {
            {"Type1", Of("TYPE1_PRICE")},
            {"Type2", Of("TYPE2_PRICE")},
            {"Type3", Of("TYPE3_PRICE")},
            {"Type1and2", ToCents(Of("TYPE1_PRICE")) + ToCents(Of("TYPE2_PRICE"))},
            {"Total", Of("TOTAL_PRICE")}};
        for (const auto& [Name, Amount] : Amounts)
            AddValues({{Prefix + Name + "Price", Amount},
                       {Prefix + Name + Infix + "PriceSpoken", AmountInWords(ToCents(Amount))}});
    }

private:
    void AddCorrectedDocument()
    {
        TQuery& Row = AddQuery(
            "RZOK_InvoiceData",
            R"(SELECT I.*, R.COMPANY_CONTRACT_NO, R.COMPANY_CONTRACT_DATE, R.NAME, R.CITY, R.ADDRESS, R.MOL
               FROM RZOK_INVOICE I
               LEFT JOIN RZOK R ON R.ID = I.RZOK_ID
               WHERE I.ID = :ID)",
            {{"ID", FNote->Field("RZOK_INVOICE_ID").Value()}});
        Row.Open();
        const QDate Start = Row["PERIOD_START"].AsDate();
        AddValues(FundPaperValues(Row));
        AddValues({{"IzplateniReceptiText", PaidPrescriptionsText(Row)},
                   {"IsNewTypeFinCorrectionInvoice", FlagText(Start >= QDate(2009, 6, 1))},
                   {"ShowPatientPaymentsInfo", FlagText(Start >= QDate(2013, 1, 1))}});
    }

    void AddHeader()
    {
        TDataSet& Row = *FNote;
        const Currency Net = Row["TOTAL_PRICE"].AsCurrency(),
                       Total = Net + Row["TOTAL_PRICE_VAT"].AsCurrency();
        AddValues({{"VsichkoBezDDS", Net},
                   {"Vsichko", Total},
                   {"VsichkoSDumi", AmountInWords(ToCents(Total))},
                   {"CorInvoiceNo", Row["INVOICE_NO"].AsInt64()},
                   {"CorInvoiceDate", Row["INVOICE_DATE"].AsDate()},
                   {"CorDocumentDate", Row["DOCUMENT_DATE"].AsDate()},
                   {"Remark", MaskFiscalWords(Row["REMARK"].AsString())}});

        // A layout that was made from that of a financial report may still name these.
        AddValues({{"FinOtchetTotalSales", Currency()}, {"FinOtchetTotalOwnedByRZOK", Currency()}});
        for (const char* Sum : {"Sales", "OwnedByRZOK", "Patient", "Reimbursement", "IsFree"})
            AddValues({{QString("FinOtchetTotal%1Spoken").arg(Sum), QString()}});
    }

    TQuery* FNote = nullptr;
};

// Since May 2014 a financial report has a page for medicines and one for medical devices.
class TNZOKCorrectionInvoiceNewReportData : public TNZOKCorrectionInvoiceReportData {
    void DataModuleCreate() override
    {
        TNZOKCorrectionInvoiceReportData::DataModuleCreate();
        AddQuery("PageData", "SELECT 1 PAGE_NO FROM RDB$DATABASE UNION ALL SELECT 2 FROM RDB$DATABASE");
        AddAmounts("P1FO", "PART1_");
        AddAmounts("P2FO", "PART2_");
    }
};

} // namespace

void RegisterFundCreditNotes()
{
    RegisterReportDataClassNoParams<TNZOKCorrectionInvoiceReportData>("Кредитно известие - НЗОК");
    RegisterReportDataClassNoParams<TNZOKCorrectionInvoiceNewReportData>(
        "Кредитно известие - НЗОК след 01052014");
}
