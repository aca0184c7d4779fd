#include "Src/fiscal/documents/Storno.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/documents/FundReports.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

void MarkN18SaleStorned(int SaleID, bool FreePrescriptionNo)
{
    const TParams Sale{{"ID", SaleID}};
    ExecSQL("UPDATE N18_SALE SET IS_STORNED = 'T' WHERE ID = :ID", Sale);
    if (!FreePrescriptionNo)
        return;
    ExecSQL("UPDATE OR INSERT INTO N18_SALE (ID, IS_STORNED) VALUES (:ID, 'T')",
            Sale);                  // older sales have no row
    if (IsReportedToFund(SaleID)) { // the fund knows the number, and gets back its money for marked lines
        ExecSQL("UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID = :ID", Sale);
        return;
    }
    if (!IsInFundReport(SaleID))
        ExecSQL("UPDATE PRESCRIPTION SET PRESCRIPTION_NO = 0 WHERE ID = :ID", Sale);
    ExecSQL("UPDATE DRUG_SALE SET SALE_DOC_NO = 0 WHERE ID = :ID AND DRUG_TYPE_ID IS NOT NULL", Sale);
}

TFiscalDeviceStornoSettings BuildN18StornoSettings(int SaleID, TFDStornoType Type)
{
    const QVariantList Sale =
        GetQueryValue(R"(SELECT N.UNP, N.FD_DOCUMENT_NO, D.FM_NUMBER, COALESCE(N.REGISTER_DATE, S.SALE_DATE),
                             S.INVOICE_NO
                         FROM SALE S
                         LEFT JOIN N18_SALE N ON N.ID = S.ID
                         LEFT JOIN N18_FISCAL_DEVICE D ON D.ID = N.FISCAL_DEVICE_ID
                         WHERE S.ID = :ID)",
                      {{"ID", SaleID}})
            .toList();
    if (Sale.isEmpty())
        throw EError("Не са открити данни за продажбата!");
    return {
        .StUNP = Sale[0].toString(),
        .DocumentNo = QString::number(Sale[1].toInt()),
        .StFMin = Sale[2].toString(),
        .StDateTime = Sale[3].toDateTime(),
        .StornoType = Type,
        .SaleInvoiceNo = Sale[4].toString(),
    };
}

int GetSaleCorrectionCount(int SaleID)
{
    return GetQueryValue("SELECT COUNT(*) FROM SALE_COR WHERE SALE_ID = :ID", {{"ID", SaleID}}).toInt();
}

bool SelectSaleStornoDocument(int SaleID, int& SaleCorrectionID)
{
    const TPickedRow Picked = ExecuteDocumentLookup({
        .Caption = "Сторно документи към продажба",
        .Key = "StornoSalesSelect",
        .Sql = R"(SELECT SC.ID SALE_COR_ID, SC.DOCUMENT_NO SALE_COR_DOCUMENT_NO,
                      N18SC.REGISTER_DATE SALE_COR_DOCUMENT_DATE, N18SC.UNP SALE_COR_UNP,
                      S.DOCUMENT_NO SALE_DOCUMENT_NO, N18S.REGISTER_DATE SALE_DOCUMENT_DATE, N18S.UNP SALE_UNP,
                      SC.INVOICE_NO SALE_COR_INVOICE_NO, CAST(SC.INVOICE_DATE AS DATE) SALE_COR_INVOICE_DATE,
                      S.INVOICE_NO SALE_INVOICE_NO, CAST(S.INVOICE_DATE AS DATE) SALE_INVOICE_DATE
                  FROM SALE_COR SC
                  JOIN SALE S ON S.ID = SC.SALE_ID
                  LEFT JOIN N18_SALE_COR N18SC ON N18SC.ID = SC.ID
                  LEFT JOIN N18_SALE N18S ON N18S.ID = SC.SALE_ID
                  WHERE SC.SALE_ID = :SALE_ID
                  ORDER BY SC.DOCUMENT_NO)",
        .Params = {{"SALE_ID", SaleID}},
        .Columns =
            {
                {"SALE_COR_DOCUMENT_NO", "Сторно|Номер", 7},
                {"SALE_COR_DOCUMENT_DATE", "Сторно|Дата", 17},
                {"SALE_COR_UNP", "Сторно|УНП", 22},
                {"SALE_DOCUMENT_NO", "Продажба|Номер", 7},
                {"SALE_DOCUMENT_DATE", "Продажба|Дата", 17},
                {"SALE_UNP", "Продажба|УНП", 22},
                {"SALE_COR_INVOICE_NO", "Кредитно известие|Фактура номер", 12},
                {"SALE_COR_INVOICE_DATE", "Кредитно известие|Фактура дата", 12},
                {"SALE_INVOICE_NO", "Продажба|Фактура номер", 12},
                {"SALE_INVOICE_DATE", "Продажба|Фактура дата", 12},
            },
        .KeyField = "SALE_COR_ID",
    });
    if (Picked)
        SaleCorrectionID = Picked["SALE_COR_ID"].toInt();
    return static_cast<bool>(Picked);
}
