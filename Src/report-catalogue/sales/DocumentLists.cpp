#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/sales/SalesReports.h"
#include "Src/report-catalogue/sales/SoldLines.h"

namespace {

struct TStorniraniDialog : TRptCommonParamDialog {
    TStorniraniDialog() : TRptCommonParamDialog({riMonthToDate, riGroup, riSort})
    {
        Caption = "Сторнирани позиции по НЗОК";
        SettingsName = "Storned";
        SortFields = {{"S.DOCUMENT_NO", "Номер на документа"},
                      {"A.CYR_NAME", "Име на стоката"},
                      {"PACKS DESC", "Количество"},
                      {"COST DESC", "Стойност по покупни цени"},
                      {"TOTAL DESC", "Стойност по продажни цени"}};
    }
};

// The lines of prescriptions that the fund has refused, and of those that came back.
class TStorniraniReportData : public TAskingReport<TStorniraniDialog> {
    void Prepare(const TStorniraniDialog& P) override
    {
        const QString Storned = R"( AND N_SALE_TYPE_ID = 2 AND SALE_COR_ID IS NULL
                                    AND 'T' IN ((SELECT IS_STORNED FROM SALE_ITEM WHERE ID = L.SALE_ITEM_ID),
                                                (SELECT IS_STORNED FROM N18_SALE WHERE ID = L.SALE_ID)))";
        AddQuery("DBStornirani",
                 R"(SELECT SP.*, S.DOCUMENT_NO SALE_DOCUMENT_NO, S.SALE_DATE,
                           NULLIF(R.PRESCRIPTION_NO, 0) PRESCRIPTION_NO, COALESCE(N.IS_STORNED, 'F') IS_RETURNED,
                           A.CYR_NAME ARTICLE_CYR_NAME, Z.NZOK_CODE ARTICLE_NZOK_CODE
                    FROM )" +
                     SoldLines("SALE_ID, ARTICLE_ID", Storned + OfArticles(Only("A.GROUP_ID", P.GroupIDs))) +
                     R"(
                    LEFT JOIN SALE S ON S.ID = SP.SALE_ID
                    LEFT JOIN PRESCRIPTION R ON R.ID = S.ID
                    LEFT JOIN N18_SALE N ON N.ID = S.ID
                    LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID
                    LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
                    ORDER BY )" +
                     P.SortExpression,
                 P.Moments());
    }
};

struct TSaleCorrectionsParamDialog : TRptCommonParamDialog {
    TSaleCorrectionsParamDialog() : TRptCommonParamDialog({riMonthToDate}) {}
};

class TSaleCorrectionsReportData : public TAskingReport<TSaleCorrectionsParamDialog> {
    void Prepare(const TSaleCorrectionsParamDialog& P) override
    {
        constexpr int SeesNotesOfOthers = 2415;
        AddQuery("Korekcii",
                 R"(SELECT SP.*, N.DOCUMENT_NO SALE_COR_DOCUMENT_NO, N.DOCUMENT_DATE SALE_COR_DATE,
                           NULLIF(N.INVOICE_NO, 0) SALE_COR_INVOICE_NO, N.INVOICE_DATE SALE_COR_INVOICE_DATE,
                           N.REMARK SALE_COR_REMARK, S.SALE_DATE SALE_SALE_DATE, S.SALE_TYPE_ID,
                           S.DOCUMENT_NO SALE_DOCUMENT_NO, A.CYR_NAME ARTICLE_NAME, C.NAME CUSTOMER_NAME,
                           I.TAX_NO CUSTOMER_TAX_NO, I.BULSTAT CUSTOMER_BULSTAT
                    FROM (SELECT SALE_COR_ID, ARTICLE_ID, SUM(PACKS) PACKS, SUM(CLIENT) CORRECTION_TOTAL
                          FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL, TRUE)
                          GROUP BY SALE_COR_ID, ARTICLE_ID) SP
                    LEFT JOIN SALE_COR N ON N.ID = SP.SALE_COR_ID
                    LEFT JOIN SALE S ON S.ID = N.SALE_ID
                    LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID
                    LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID AND C.ID > 1
                    LEFT JOIN INVOICE I ON I.ID = S.CUSTOMER_ID
                    WHERE TRUE)" +
                     Only("N.USER_ID",
                          UserHasRight(GetCurrentUserID(), SeesNotesOfOthers) ? P.All : GetCurrentUserID()) +
                     " ORDER BY N.DOCUMENT_NO, A.CYR_NAME",
                 P.Moments());
        AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");
    }
};

struct TInvoiceListDialog : TRptCommonParamDialog {
    TInvoiceListDialog() : TRptCommonParamDialog({riMonthToDate, riSaleOrDeliveryType, riSort})
    {
        Caption = "Опис на фактури към продажби (обобщено)";
        SettingsName = "InvoiceList";
        SortFields = {{"S.DOCUMENT_NO, SP.SALE_DATE", "По номер на продажбата"},
                      {"INVOICE_NO", "По номер на фактурата"},
                      {"SP.SALE_DATE", "По дата на продажбата"},
                      {"S.PAYMENT_DATE, SP.SALE_DATE", "По дата на плащане"}};
    }
};

// With the credit notes that have a number of the same series.
class TOpisNaFakturiKumProdajbiObobshtenoReportData : public TAskingReport<TInvoiceListDialog> {
    void Prepare(const TInvoiceListDialog& P) override
    {
        const QString Invoiced =
            R"( AND IIF(SALE_COR_ID IS NULL, (SELECT INVOICE_NO FROM SALE WHERE ID = L.SALE_ID),
                                             (SELECT INVOICE_NO FROM SALE_COR WHERE ID = L.SALE_COR_ID)) > 0)";
        // As on the paper: at one rate the tax is rounded, with several the base, from unrounded lines.
        const QString TaxBase = R"(,
            IIF(MIN(WITH_VAT) = MAX(WITH_VAT),
                SUM(CLIENT) - ROUND(CAST(SUM(CLIENT) - SUM(CLIENT / WITH_VAT) AS NUMERIC(18,6)), 2),
                ROUND(CAST(SUM(CASE WHEN GROSS = 0 THEN 0
                                    WHEN PACKS = 0 THEN CLIENT
                                    ELSE PACKS * PACK_PRICE - FUND - VETERAN
                               END / WITH_VAT) AS NUMERIC(18,4)), 2)) TAX_BASE)";
        AddQuery("DBOpisNaFakturiKumProdajbiObobshteno",
                 R"(SELECT IIF(N.ID IS NULL, 'F', 'T') IS_CREDIT_NOTE, SP.SALE_DATE, SP.CLIENT,
                           SP.TAX_BASE CLIENT_NET, COALESCE(N.INVOICE_NO, S.INVOICE_NO) INVOICE_NO,
                           COALESCE(N.INVOICE_DATE, S.INVOICE_DATE) INVOICE_DATE, S.SALE_TYPE_ID,
                           S.DOCUMENT_NO SALE_DOCUMENT_NO, S.PAYMENT_DATE, T.NAME PAYMENT_TYPE_NAME,
                           COALESCE(NULLIF(I.COMPANY_NAME, ''), C.NAME) CUSTOMER_NAME, I.BULSTAT
                    FROM )" +
                     SoldLines("SALE_DATE, SALE_ID, SALE_COR_ID",
                               OnlyStore("N_SALE_TYPE_ID", P.SaleOrDeliveryType) + Invoiced, TaxBase, false) +
                     R"(
                    LEFT JOIN SALE S ON S.ID = SP.SALE_ID
                    LEFT JOIN SALE_COR N ON N.ID = SP.SALE_COR_ID
                    LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
                    LEFT JOIN INVOICE I ON I.ID = C.ID
                    LEFT JOIN N_PAYMENT_TYPE T ON T.ID = S.PAYMENT_TYPE_ID
                    ORDER BY )" +
                     P.SortExpression,
                 P.Moments());
        AddCompany();
    }
};

} // namespace

void RegisterSaleDocumentLists()
{
    RegisterAskingReport<TStorniraniReportData>("Сторниране");
    RegisterAskingReport<TSaleCorrectionsReportData>("Статистика на корекциите");
    RegisterAskingReport<TOpisNaFakturiKumProdajbiObobshtenoReportData>("Опис на фактури към продажби");
}
