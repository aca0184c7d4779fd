#include "Src/report-catalogue/issues/IssuePrintout.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/record/Customer.h"
#include "Src/documents/VATGroups.h"
#include "Src/fiscal/documents/FiscalWords.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/reports/layouts/AmountInWords.h"
#include "Src/reports/ReportClasses.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/issues/IssueRows.h"

namespace {

class TEdini4noIzpisvaneReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        auto& Rows = Document<TIssueRows>();
        const TIzpisvane& Issue = Rows.Document;
        Report.AddPipeline("DBEdini4noIzpisvane", Rows);
        AddValues(
            {{"IzpisvaneType", int(Issue.Kind)},
             {"DeliveryType", int(Issue.IsNZOK)},
             {"DocumentNo", Issue.DocumentNo},
             {"DocumentDate", Issue.DocumentDate},
             {"Remark", MaskFiscalWords(Issue.Remark)},
             {"InvCorReasonText",
              GetQueryValue("SELECT NAME FROM N_INV_COR_REASON WHERE ID = :ID", {{"ID", Issue.ReasonID}})
                  .toString()},
             {"InnerInvoiceNo", Issue.InnerInvoiceNo},
             {"InnerInvoiceDate", Issue.InnerInvoiceDate},
             {"IsOriginalPrinted", FlagText(Rows.PrintAsInvoice)},
             {"IsIzpisvaneWithInnerInvoice", FlagText(Issue.HasInvoice())},
             {"ChargesVAT", FlagText(std::ranges::any_of(Issue.Articles, [](auto& A) { return A.VAT > 0; }))},
             {"PaymentType", Issue.InvPaymentTypeID},
             {"PaymentDate", Issue.InvPaymentDate}});
        AddIssuer();
        AddCustomer(Issue.CustomerID);
        AddTotals(Issue);
        AddCorrections(Issue);
    }

    void AddIssuer()
    {
        const TAppGeneralOptions& G = *GeneralOptions;
        AddValues({{"CompanyName", G.NAME()},
                   {"CompanyMOL", G.MOL()},
                   {"CompanyAddresss", G.ADDRESS()},
                   {"CompanyTaxNo", G.VAT_ID()},
                   {"CompanyBULSTAT", G.BULSTAT()},
                   {"CompanyPhone", G.TEL()},
                   {"CompanyBankName", G.BANK_NAME()},
                   {"CompanyBIC", G.IBAN_BANK_CODE()},
                   {"CompanyIBAN", G.IBAN_BANK_ACCOUNT()},
                   {"PharmacyName", G.PHARMACY_NAME()},
                   {"PharmacyAddress", G.PHARMACY_ADDRESS()},
                   {"PharmacyNo", G.PHARMACY_NO()}});
    }

    void AddCustomer(const QVariant& ID)
    {
        AddQuery("DBCustomer", R"(
            SELECT C.ID, C.NAME, C.ADDRESS, C.BARCODE, C.DISCOUNT CUSTOMER_DISCOUNT, P.ID PID, P.TEL, P.EGN,
                   P.BARCODE_BOOK, I.ID IID, I.TAX_NO, I.BULSTAT, I.RECIPIENT_NAME, I.RECIPIENT_PASSPORT_NO,
                   I.RECIPIENT_PASSPORT_DATE, I.RECIPIENT_EGN, I.MOL, I.VAT_ID
            FROM CUSTOMER C
            LEFT JOIN INVOICE I ON I.ID = C.ID
            LEFT JOIN PATIENT P ON P.ID = C.ID
            WHERE C.ID = :ID)",
                 {{"ID", ID}});
        TCustomer Customer;
        if (!ID.isNull())
            Customer.Load(ID.toInt());
        AddValues({{"CustomerName", Customer.Name()},
                   {"CustomerMOL", Customer.MOL()},
                   {"CustomerAddress", Customer.Address()},
                   {"CustomerTaxNo", Customer.TaxNo()},
                   {"CustomerBULSTAT", Customer.Bulstat()},
                   {"CustomerVatID", Customer.VatID()},
                   {"CustCompanyName", Customer.CompanyName()},
                   {"CustCompanyAddress", Customer.CompanyAddress()}});
    }

    // Adds up the lines as they are printed, saved or not.
    void AddTotals(const TIzpisvane& Issue)
    {
        TInvoiceTotalsVATGroupsInfo Groups;
        Groups.InitFromVATLevels();
        for (const TIzpisvaneArticle& Article : Issue.Articles) {
            const Currency Gross = Article.TotalBuyPrice(), Net = Article.TotalBuyPriceNoVAT();
            Groups.AddAmounts(Gross, Gross - Net, Net, Article.VAT);
        }
        Groups.RemoveEmptyGroups();
        const Currency Total = Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::Total);

        TTwoColumnsDataContainer Block;
        Groups.FillTwoColumns(Block);
        Block.Add("Обща сума:", Format("%m", {Total}));
        AddValues({{"TotalsDataPart1", Block.Left.join("\r\n")},
                   {"TotalsDataPart2", Block.Right.join("\r\n")},
                   {"SumaSlovom", AmountInWords(Total)}});
    }

    // Adds how suppliers had changed the prices of its lots until the day of the document.
    void AddCorrections(const TIzpisvane& Issue)
    {
        TQuery& Corrections =
            AddQuery("DBDeliveryCorrections", R"(
            SELECT DOCUMENT_NO, DOCUMENT_DATE, CAST(DOCUMENT_DATE AS DATE) DOCUMENT_DATE_AS_DATE, ARTICLE_ID,
                   ARTICLE_NAME, NZOK_CODE, MEASURE_NAME, CAST(PACKS AS NUMERIC(15,3)) TOTAL_INV_COR_ITEM_COR_QUANTITY,
                   DELTA_PRICE INV_COR_ITEM_COR_DELTA_PRICE,
                   CAST(PACKS * DELTA_PRICE AS NUMERIC(15,2)) INV_COR_CORRECTIONS_DELTA_PRICE,
                   CAST(PACKS * DELTA_PRICE / WITH_VAT AS NUMERIC(15,2)) INV_COR_CORR_DELTA_PRICE_NO_VAT,
                   PACKS * DELTA_PRICE / WITH_VAT INV_COR_CORR_DELTA_PRICE_NO_RND
            FROM (SELECT C.DOCUMENT_NO, C.DOCUMENT_DATE, A.ID ARTICLE_ID, A.NAME, A.CYR_NAME ARTICLE_NAME, AN.NZOK_CODE,
                         MN.NAME MEASURE_NAME, CI.DELTA_PRICE, 1 + COALESCE(L.VAT, 0) / 100 WITH_VAT,
                         -I.QUANTITY / CAST(M.FACTOR AS DOUBLE PRECISION) PACKS
                  FROM INV_COR_ITEM I
                  JOIN INV_COR_ITEM CI ON CI.DELIVERY_ITEM_ID = FN_FIRST_LOT(I.DELIVERY_ITEM_ID) AND CI.DELTA_PRICE <> 0
                  JOIN INV_COR C ON C.ID = CI.INV_COR_ID AND C.DOCUMENT_TYPE_ID + 0 IN (1, 6)
                  JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                  JOIN ARTICLE A ON A.ID = L.ARTICLEID
                  JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
                  JOIN MEASURE PACK ON PACK.ARTICLE_ID = A.ID AND PACK.FACTOR = 1
                  JOIN MEASURE_NAME MN ON MN.ID = PACK.MEASURE_NAME_ID
                  LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
                  WHERE I.INV_COR_ID = :ID AND C.DOCUMENT_DATE < :NEXT_DAY)
            ORDER BY NAME, ARTICLE_ID, DOCUMENT_NO)",
                     {{"ID", Issue.ID}, {"NEXT_DAY", Issue.DocumentDate.date().addDays(1)}});
        Corrections.Open();
        AddValues({{"ShowDeliveryCorrectionSubReport", FlagText(!Corrections.IsEmpty())}});
    }
};

} // namespace

void RegisterIssuePrintout()
{
    RegisterReportDataClassNoParams<TEdini4noIzpisvaneReportData>("Единично изписване");
}
