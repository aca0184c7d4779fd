#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/drugs/DrugReports.h"

namespace {

struct TOpiatiReceptiDialog : TRptCommonParamDialog {
    PARAMETER(int, DrugType, "Опиати:", 0,
              {{"Всички", 0}, {"Само на зелени рецепти", 1}, {"Само на жълти рецепти", 2}});

    TOpiatiReceptiDialog() : TRptCommonParamDialog({riMonthToDate, riOwn, riSaleType, riSort})
    {
        Caption = "Изберете параметрите...";
        SettingsName = "DrugPrescriptions";
        SortFields = {{"R.SALE_DATE", "Дата на изпълнение на рецептата"},
                      {"R.PRESCRIPTION_DATE, R.SALE_DATE", "Дата на издаване на рецептата"}};
    }
};

// A list of the prescriptions for controlled drugs, which its query reads as R.
class TDrugPrescriptionList : public TAskingReport<TOpiatiReceptiDialog> {
protected:
    void AddList(const TOpiatiReceptiDialog& P, const QString& Select)
    {
        AddQuery(
            "DBSpisakRecepti",
            "WITH R AS (SELECT * FROM SP_SPR_DRUG_PRESCRIPTIONS(:START_DATE, :END_DATE, :DRUG_TYPE, :SALE_TYPE)) " +
                Select + " ORDER BY " + P.SortExpression,
            {{"START_DATE", P.StartDate},
             {"END_DATE", P.EndDate},
             {"DRUG_TYPE", P.DrugType()},
             {"SALE_TYPE", P.SaleTypeKey}});
        AddQuery("DanniZaFirmata", "SELECT * FROM COMPANY_DATA");
    }
};

class TUpoivashtiSpisReportData : public TDrugPrescriptionList {
    void Prepare(const TOpiatiReceptiDialog& P) override
    {
        AddList(P, "SELECT * FROM R");
        AddValues(
            {{"NachalnaDataNaPerioda", P.StartDate},
             {"KrainaDataNaPerioda", P.EndDate},
             {"TipRecepti", QStringList{"всички", "по свободна продажба", "по здравна каса"}[P.SaleTypeKey]},
             {"TipOpiati", QStringList{"всички", "зелени рецепти", "жълти рецепти"}[P.DrugType]}});
    }
};

class TOpisVtoriEkzempliarSpecFormuliarReportData : public TDrugPrescriptionList {
    void Prepare(const TOpiatiReceptiDialog& P) override
    {
        AddList(P, R"(
            SELECT R.DOCUMENT_NO, R.FORM_NO, A.NAME ARTICLE_NAME, SN.NAME SALENAME, R.PRESCRIPTION_DATE, R.SALE_DATE,
                   R.NAME PATIENT, R.EGN PATIENT_EGN, R.NZOK_PRESCRIPTION_NO NZOK, R.USER_UIN,
                   COALESCE(R.SALE_DOC_NO, R.NZOK_PRESCRIPTION_NO) PR_NO, D.NAME DOCTOR_NAME, D.UIN DOCTOR_UIN,
                   D.EGN DOCTOR_EGN, D.PRACTICE_NO DOCTOR_PRACTICE, PN.NAME PACK_NAME,
                   SUM(R.KEPT * SM.FACTOR * 1E0 / U.FACTOR) SALEQUANTITY,
                   '(' || REPLACE(REPLACE(CAST(SUM(R.KEPT * 1E0 / U.FACTOR) AS NUMERIC(15,2)) || ' ', '.00 ', ' '),
                                  '.', ',') || PN.NAME || ')' MASTER
            FROM (SELECT R.*, I.ARTICLE_ID, I.MEASURE_ID,
                         I.GIVEN_QUANTITY + (SELECT COALESCE(SUM(DELTA_QUANTITY), 0)
                                             FROM SALE_COR_ITEM
                                             WHERE SALE_ITEM_ID = I.ID) KEPT
                  FROM R
                  LEFT JOIN SALE_ITEM I ON I.SALE_ID = R.SALE_ID) R
            LEFT JOIN ARTICLE A ON A.ID = R.ARTICLE_ID
            LEFT JOIN MEASURE U ON U.ARTICLE_ID = A.ID AND U.IS_ATOMIC = 'T'
            LEFT JOIN MEASURE SM ON SM.ID = IIF(R.MEASURE_ID > 0, R.MEASURE_ID, U.ID)
            LEFT JOIN MEASURE_NAME SN ON SN.ID = SM.MEASURE_NAME_ID
            LEFT JOIN MEASURE_NAME PN
                   ON PN.ID = (SELECT MIN(MEASURE_NAME_ID) FROM MEASURE WHERE ARTICLE_ID = A.ID AND FACTOR = 1)
            LEFT JOIN DOCTOR D ON D.ID = R.DOCTOR_ID
            WHERE R.FORM_NO <> '' AND R.KEPT > 0
            GROUP BY 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, A.ID)");
    }
};

struct TSpecFormsParamDialog : TRptCommonParamDialog {
    TSpecFormsParamDialog() : TRptCommonParamDialog({riMonthToDate}) {}
};

class TSpecFormsReportData : public TAskingReport<TSpecFormsParamDialog> {
    void Prepare(const TSpecFormsParamDialog& P) override
    {
        AddQuery(
            "SpecialniFormuliari",
            R"(SELECT D.ID, D.DOCUMENT_NO, D.INVOICE_NO, D.INVOICE_DATE, D.SPECIAL_FORM_NO, D.SPECIAL_FORM_DATE,
                      S.NAME SUPPLIER_NAME
               FROM DELIVERY D
               LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
               WHERE D.SPECIAL_FORM_NO <> '' AND D.DEL_DATE >= :SINCE AND D.DEL_DATE < :UNTIL
                 AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = D.ID)  -- has the form of its source
               ORDER BY D.DEL_DATE)",
            {{"SINCE", P.From()}, {"UNTIL", P.Until()}});
        AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");
    }
};

} // namespace

void RegisterDrugForms()
{
    RegisterAskingReport<TUpoivashtiSpisReportData>("Списък на рецептите за опиати");
    RegisterAskingReport<TOpisVtoriEkzempliarSpecFormuliarReportData>(
        "Опис втори екземпляри от специалните рецептурни бланки");
    RegisterAskingReport<TSpecFormsReportData>("Опис на специалните формуляри");
}
