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
                           A.CYR_NAME ARTICLE_CYR_NAME,
                           COALESCE((SELECT MAX(SOLD_AS) FROM SALE_ITEM WHERE SALE_ID = SP.SALE_ID AND ARTICLE_ID = SP.ARTICLE_ID),
                                    Z.NZOK_CODE) ARTICLE_NZOK_CODE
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
                          UserHasRight(GetCurrentUserID(), raReportsOnOthers) ? P.All : GetCurrentUserID()) +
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
        SortFields = {{"SALE_DOCUMENT_NO, SALE_DATE", "По номер на продажбата"},
                      {"INVOICE_NO", "По номер на фактурата"},
                      {"SALE_DATE", "По дата на продажбата"},
                      {"PAYMENT_DATE, SALE_DATE", "По дата на плащане"}};
    }
};

// All numbers of the series that were issued in the period, whenever the goods were sold: invoices of sales
// and of protocols, and credit notes.
class TOpisNaFakturiKumProdajbiObobshtenoReportData : public TAskingReport<TInvoiceListDialog> {
    void Prepare(const TInvoiceListDialog& P) override
    {
        AddQuery("DBOpisNaFakturiKumProdajbiObobshteno",
                 "SELECT * FROM (" + OfSales(P) + " UNION ALL " + OfProtocols(P) + ") ORDER BY " +
                     P.SortExpression,
                 P.Moments());
        AddCompany();
    }

    static QString OfSales(const TInvoiceListDialog& P)
    {
        return R"(
            SELECT N.IS_CREDIT_NOTE, N.MADE_AT SALE_DATE, N.TOTAL CLIENT, N.TAX_BASE CLIENT_NET, N.INVOICE_NO, N.INVOICE_DATE,
                   IIF(S.SALE_TYPE_ID = 2, 'Рецепта', 'Продажба') DOCUMENT_KIND, S.DOCUMENT_NO SALE_DOCUMENT_NO,
                   S.PAYMENT_DATE, T.NAME PAYMENT_TYPE_NAME, COALESCE(NULLIF(I.COMPANY_NAME, ''), C.NAME) CUSTOMER_NAME,
                   I.BULSTAT
            FROM (SELECT 'F' IS_CREDIT_NOTE, ID SALE_ID, SALE_DATE MADE_AT, INVOICE_TOTAL TOTAL, INVOICE_TAX_BASE TAX_BASE,
                         INVOICE_NO, INVOICE_DATE
                  FROM SALE
                  UNION ALL
                  SELECT 'T', SALE_ID, DOCUMENT_DATE, TOTAL, TAX_BASE, INVOICE_NO, INVOICE_DATE FROM SALE_COR) N
            JOIN SALE S ON S.ID = N.SALE_ID)" +
               OnlyStore("S.SALE_TYPE_ID", P.SaleOrDeliveryType) + R"(
            LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
            LEFT JOIN INVOICE I ON I.ID = C.ID
            LEFT JOIN N_PAYMENT_TYPE T ON T.ID =
                IIF(N.IS_CREDIT_NOTE = 'T', FN_REFUND_PAYMENT_TYPE(S.ID), S.PAYMENT_TYPE_ID)
            WHERE N.INVOICE_NO > 0 AND N.INVOICE_DATE >= :SINCE AND N.INVOICE_DATE < :UNTIL)";
    }

    static QString OfProtocols(const TInvoiceListDialog& P)
    {
        return R"(
            SELECT 'F', H.DOCUMENT_DATE, N.TOTAL, N.TAX_BASE, N.INNER_INVOICE_NO, CAST(N.INNER_INVOICE_DATE AS TIMESTAMP),
                   'Протокол', H.DOCUMENT_NO, D.INV_PAYMENT_DATE, T.NAME, COALESCE(NULLIF(I.COMPANY_NAME, ''), C.NAME),
                   I.BULSTAT
            FROM INV_COR_INVOICE N
            JOIN INV_COR H ON H.ID = N.ID)" +
               OnlyStore("IIF(H.DOCUMENT_TYPE_ID = 11, 2, 1)", P.SaleOrDeliveryType) + R"(
            LEFT JOIN INV_COR_ADD D ON D.ID = H.ID
            LEFT JOIN CUSTOMER C ON C.ID = H.CUSTOMER_ID
            LEFT JOIN INVOICE I ON I.ID = C.ID
            LEFT JOIN N_INV_COR_PAYMENT_TYPE T ON T.ID = COALESCE(D.INV_PAYMENT_TYPE_ID, 1)
            WHERE N.INNER_INVOICE_NO > 0 AND N.INNER_INVOICE_DATE >= :SINCE AND N.INNER_INVOICE_DATE < :UNTIL)";
    }
};

} // namespace

void RegisterSaleDocumentLists()
{
    RegisterAskingReport<TStorniraniReportData>("Сторниране");
    RegisterAskingReport<TSaleCorrectionsReportData>("Статистика на корекциите");
    RegisterAskingReport<TOpisNaFakturiKumProdajbiObobshtenoReportData>("Опис на фактури към продажби");
}
