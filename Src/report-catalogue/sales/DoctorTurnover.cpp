#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/sales/SalesReports.h"
#include "Src/report-catalogue/sales/SoldLines.h"

namespace {

struct TDateStartEndSortParamDialog : TRptCommonParamDialog {
    PARAMETER(int, SaleType, "Тип:", NZOKOnly,
              {{"Само за свободна продажба", FreeSaleOnly}, {"Само за здравна каса", NZOKOnly}});

    TDateStartEndSortParamDialog() : TRptCommonParamDialog({riMonthToDate, riOwn, riSort})
    {
        Caption = "Справка за оборота по лекари";
        SettingsName = "TurnoverByDoctors";
        SortFields = {{"D.NAME", "По име на лекаря"},
                      {"SUM(SP.TOTAL) DESC", "Стойност с ДДС"},
                      {"SUM(SP.PROFIT) DESC", "По сума печалба"}};
    }

    // The sums by the keys, with the sale's prescription R and its doctor D.
    QString Prescribed(const QString& Keys) const
    {
        return SoldLines(Keys, OnlyStore("N_SALE_TYPE_ID", SaleType)) + " LEFT JOIN " +
               (SaleType == NZOKOnly ? "PRESCRIPTION" : "PRESCRIPTION_SALE") +
               " R ON R.ID = SP.SALE_ID LEFT JOIN DOCTOR D ON D.ID = R.DOCTOR_ID ";
    }
};

class TSpravkaZaOborotaPoLekariNZOKReportData : public TAskingReport<TDateStartEndSortParamDialog> {
    void Prepare(const TDateStartEndSortParamDialog& P) override
    {
        AddQuery(
            "DBSpravkaZaOborotaPoLekari",
            R"(SELECT D.ID DOCTOR_ID, D.NAME DOCTOR_NAME, D.UIN DOCTOR_UIN, D.PRACTICE_NO DOCTOR_PRACTICE_NO,
                      SUM(IIF(PACKS > 1E-9, 1, 0)) PRESCRIPTIONS, SUM(PACKS) PACKS, SUM(GROSS) GROSS, SUM(CLIENT) CLIENT,
                      SUM(FUND + VETERAN) FUND, SUM(TOTAL) TOTAL, SUM(TOTAL_NET) TOTAL_NET, SUM(COST) COST,
                      SUM(COST_NET) COST_NET, SUM(PROFIT) PROFIT
               FROM )" +
                P.Prescribed("SALE_ID") + R"(
                    WHERE D.ID IS NOT NULL
                    GROUP BY D.ID, D.NAME, D.UIN, D.PRACTICE_NO
                    ORDER BY )" +
                P.SortExpression,
            P.Moments());
        AddValues({{"SaleTypeID", P.SaleType()}});
    }
};

struct TDateStartEndDoctorSortParamDialog : TDateStartEndSortParamDialog {
    TDateStartEndDoctorSortParamDialog()
    {
        Caption = "Справка за оборота на лекар";
        SettingsName = "TurnoverOfDoctor";
        InputParams.insert(InputParams.begin(), Required(riDoctor));
        InputParams.front().Refusal = "Моля, изберете лекар!";
        SortFields = {{"SP.SALE_DATE, SP.SALE_ID, A.CYR_NAME", "По дата (възх.) и име на стоката"},
                      {"SP.SALE_DATE DESC, SP.SALE_ID, A.CYR_NAME", "По дата (низх.) и име на стоката"},
                      {"SP.SALE_DATE DESC, SP.SALE_ID, Z.NZOK_CODE", "По дата (низх.) и НЗОК код"},
                      {"SUM(SP.TOTAL) OVER (PARTITION BY SP.SALE_ID) DESC, SP.SALE_ID", "Стойност с ДДС"},
                      {"SUM(PROFIT) OVER (PARTITION BY SP.SALE_ID) DESC, SP.SALE_ID", "По сума печалба"}};
    }
};

class TSpravkaZaOborotaNaLekarPoNZOKReportData : public TAskingReport<TDateStartEndDoctorSortParamDialog> {
    void Prepare(const TDateStartEndDoctorSortParamDialog& P) override
    {
        const TParams Doctor{{"DOCTOR_ID", P.DoctorID}};
        AddQuery("plSpravkaZaOborotaNaLekarPoNZOK",
                 R"(SELECT SP.*, NULLIF(R.PRESCRIPTION_NO, 0) PRESCRIPTION_NO, R.PRESCRIPTION_DATE,
                           S.DOCUMENT_NO SALE_DOCUMENT_NO, S.CUSTOMER_ID, A.NAME ARTICLE_NAME,
                           A.CYR_NAME ARTICLE_CYR_NAME, Z.NZOK_CODE ANZOK_NZOK_CODE
                    FROM )" +
                     P.Prescribed("SALE_DATE, SALE_ID, ARTICLE_ID") + R"(
                    LEFT JOIN SALE S ON S.ID = SP.SALE_ID
                    LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID
                    LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
                    WHERE D.ID = :DOCTOR_ID  -- and his other practices
                       OR D.UIN = (SELECT NULLIF(UIN, '') FROM DOCTOR WHERE ID = :DOCTOR_ID)
                    ORDER BY )" +
                     P.SortExpression,
                 P.Moments() + Doctor);
        AddQuery("ppDBDoctorInfo", "SELECT * FROM DOCTOR WHERE ID = :DOCTOR_ID", Doctor);
        AddValues({{"SaleTypeID", P.SaleType()}});
    }
};

} // namespace

void RegisterDoctorTurnover()
{
    RegisterAskingReport<TSpravkaZaOborotaPoLekariNZOKReportData>("Справка за оборота по лекари по НЗОК");
    RegisterAskingReport<TSpravkaZaOborotaNaLekarPoNZOKReportData>("Справка за оборота на лекар по НЗОК");
}
