#include "Src/core/database/DatabaseRoutines.h"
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
        const QString Invoiced = R"(
            AND IIF(SALE_COR_ID IS NULL,
                    (SELECT COALESCE(INVOICE_DATE, SALE_DATE) FROM SALE WHERE ID = L.SALE_ID AND INVOICE_NO > 0),
                    (SELECT COALESCE(INVOICE_DATE, DOCUMENT_DATE) FROM SALE_COR WHERE ID = L.SALE_COR_ID AND INVOICE_NO > 0))
                BETWEEN :ISSUED_SINCE AND :ISSUED_UNTIL)";
        // As on the paper: at one rate the tax is rounded, with several the base, from unrounded lines.
        const QString TaxBase = R"(,
            IIF(MIN(WITH_VAT) = MAX(WITH_VAT),
                SUM(CLIENT) - ROUND(CAST(SUM(CLIENT) - SUM(CLIENT / WITH_VAT) AS NUMERIC(18,6)), 2),
                ROUND(CAST(SUM(CASE WHEN GROSS = 0 THEN 0
                                    WHEN PACKS = 0 THEN CLIENT
                                    ELSE PACKS * PACK_PRICE - FUND - VETERAN
                               END / WITH_VAT) AS NUMERIC(18,4)), 2)) TAX_BASE)";
        const QString OfSales =
            R"(
            SELECT IIF(N.ID IS NULL, 'F', 'T') IS_CREDIT_NOTE, SP.SALE_DATE, SP.CLIENT, SP.TAX_BASE CLIENT_NET,
                   COALESCE(N.INVOICE_NO, S.INVOICE_NO) INVOICE_NO, COALESCE(N.INVOICE_DATE, S.INVOICE_DATE) INVOICE_DATE,
                   IIF(S.SALE_TYPE_ID = 2, 'Рецепта', 'Продажба') DOCUMENT_KIND, S.DOCUMENT_NO SALE_DOCUMENT_NO,
                   S.PAYMENT_DATE, T.NAME PAYMENT_TYPE_NAME, COALESCE(NULLIF(I.COMPANY_NAME, ''), C.NAME) CUSTOMER_NAME,
                   I.BULSTAT
            FROM )" +
            SoldLines("SALE_ID, SALE_COR_ID", OnlyStore("N_SALE_TYPE_ID", P.SaleOrDeliveryType) + Invoiced,
                      TaxBase + ", MAX(SALE_DATE) SALE_DATE", false) +
            R"(
            LEFT JOIN SALE S ON S.ID = SP.SALE_ID
            LEFT JOIN SALE_COR N ON N.ID = SP.SALE_COR_ID
            LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
            LEFT JOIN INVOICE I ON I.ID = C.ID
            LEFT JOIN N_PAYMENT_TYPE T ON T.ID = S.PAYMENT_TYPE_ID)";
        AddQuery(
            "DBOpisNaFakturiKumProdajbiObobshteno",
            "SELECT * FROM (" + OfSales + " UNION ALL " + OfProtocols(P) + ") ORDER BY " + P.SortExpression,
            GoodsMoments(P) + TParams{{"ISSUED_SINCE", P.From()}, {"ISSUED_UNTIL", P.Until().addMSecs(-1)}});
        AddCompany();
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
            LEFT JOIN N_PAYMENT_TYPE T ON T.ID = D.INV_PAYMENT_TYPE_ID
            WHERE N.INNER_INVOICE_NO > 0 AND N.INNER_INVOICE_DATE BETWEEN :ISSUED_SINCE AND :ISSUED_UNTIL)";
    }

    // From the first sale or return whose invoice is of the period, up to the last.
    static TParams GoodsMoments(const TInvoiceListDialog& P)
    {
        const QVariantList Moments = GetQueryValue(R"(SELECT MIN(MOMENT), MAX(MOMENT)
                             FROM (SELECT SALE_DATE MOMENT FROM SALE
                                   WHERE INVOICE_NO > 0 AND INVOICE_DATE >= :SINCE AND INVOICE_DATE < :UNTIL
                                   UNION ALL
                                   SELECT I.SOLD_AT FROM SALE_ITEM I  -- of merged sales
                                   LEFT JOIN SALE S ON S.ID = I.SALE_ID
                                   WHERE I.SOLD_AT > '1900-01-01' AND S.INVOICE_NO > 0
                                     AND COALESCE(S.INVOICE_DATE, S.SALE_DATE) >= :SINCE
                                     AND COALESCE(S.INVOICE_DATE, S.SALE_DATE) < :UNTIL
                                   UNION ALL
                                   SELECT DOCUMENT_DATE FROM SALE_COR
                                   WHERE INVOICE_NO > 0 AND INVOICE_DATE >= :SINCE AND INVOICE_DATE < :UNTIL))",
                                                   P.Moments())
                                         .toList();
        const QDateTime First = Moments[0].toDateTime(), Last = Moments[1].toDateTime();
        return {{"SINCE", First.isValid() ? std::min(First, P.From()) : P.From()},
                {"UNTIL", Last.isValid() ? std::max(Last.addMSecs(1), P.Until()) : P.Until()}};
    }
};

} // namespace

void RegisterSaleDocumentLists()
{
    RegisterAskingReport<TStorniraniReportData>("Сторниране");
    RegisterAskingReport<TSaleCorrectionsReportData>("Статистика на корекциите");
    RegisterAskingReport<TOpisNaFakturiKumProdajbiObobshtenoReportData>("Опис на фактури към продажби");
}
