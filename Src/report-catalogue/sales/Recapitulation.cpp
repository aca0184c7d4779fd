#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/sales/SalesReports.h"
#include "Src/report-catalogue/sales/SoldLines.h"

namespace {

template <typename TDialog>
class TExpensesReport : public TAskingReport<TDialog> {
protected:
    // The net amounts are columns of SP_SPR_EXPENSE_TREE.
    void AddExpenses(const TReportChoices& P, int TypeID, const QString& Net = "EXPENSE_AMOUNT_NO_VAT")
    {
        TQuery& Tree = this->AddQuery("Razhodi",
                                      QString(R"(
            SELECT DEPTH, ROW_NUMBER() OVER () SORT_NO, EXPENSE_AMOUNT, %1 EXPENSE_AMOUNT_NO_VAT,
                   LPAD('', 3 * DEPTH, ASCII_CHAR(32)) || EXPENSE_TYPE_NAME EXPENSE_TYPE_NAME,
                   IIF(DEPTH = 0, EXPENSE_AMOUNT, 0) TOP_AMOUNT, IIF(DEPTH = 0, %1, 0) TOP_AMOUNT_NO_VAT
            FROM SP_SPR_EXPENSE_TREE(:START_DATE, :END_DATE, :TYPE_ID))")
                                          .arg(Net),
                                      P.Days() + TParams{{"TYPE_ID", TypeID > 0 ? TypeID : QVariant()}});
        AddSum("ExpenceTotal", Tree, "TOP_AMOUNT");
        AddSum("ExpenceTotalNoVAT", Tree, "TOP_AMOUNT_NO_VAT");
    }

    // Adds the sum of a column as a value for layouts.
    void AddSum(const QString& Name, TDataSet& Rows, const QString& Column)
    {
        const auto Sum = [&Rows, Column] {
            if (!Rows.IsOpen())
                Rows.Open();
            double Total = 0;
            for (int Row = 0; Row < Rows.RowCount(); ++Row)
                Total += Rows.Value(Row, Column).toDouble();
            return RoundCurrencyTo2(rmHalfUp, Currency(Total)).ToDouble(); // as it is printed
        };
        this->Report.UserVariables.push_back({Name, Sum});
    }
};

struct TStatistikaNaRazhoditeParamDialog : TRptCommonParamDialog {
    PARAMETER(int, ExpenceType, "Група разходи:", 0,
              AllOr("SELECT ID, NAME FROM EXPENSE_TYPE WHERE PARENT_ID IS NULL ORDER BY NAME"));

    TStatistikaNaRazhoditeParamDialog() : TRptCommonParamDialog({riMonthToDate})
    {
        SettingsName = "Expenses";
    }
};

class TStatistikaNaRazhoditeReportData : public TExpensesReport<TStatistikaNaRazhoditeParamDialog> {
    void Prepare(const TStatistikaNaRazhoditeParamDialog& P) override { AddExpenses(P, P.ExpenceType); }
};

struct TRekapitulaciqParamDialog : TRptCommonParamDialog {
    PARAMETER(bool, IncludeDischargesData, "Включвай данни за изписване - протокол");
    PARAMETER(bool, UseFixedBonusAmountData, "Включвай данни за фикс. сума бонус НЗОК");

    TRekapitulaciqParamDialog() : TRptCommonParamDialog({riMonthToDate}) { SettingsName = "Recapitulation"; }
};

// What the sales earned, beside what was spent and what goods were lost. The VAT is taken off what was paid
// only where the pharmacy deducts it.
class TRekapitulaciqReportData : public TExpensesReport<TRekapitulaciqParamDialog> {
    void Prepare(const TRekapitulaciqParamDialog& P) override
    {
        QList<int> Losses{2, 3, 4, 7, 8, 12, 13, 14, 17, 18};
        if (P.IncludeDischargesData)
            Losses += {9, 10, 11}; // 9 brings back what a protocol gave out, when that becomes a sale
        // What went to another store of the pharmacy is not lost. A quick inventory (12 to 14 while it is
        // open) lasts for days: each of its lines belongs to the day of its count.
        const QString Lost = R"(
            SELECT T.ID DOCUMENT_TYPE_ID, 'Суми по ' || T.NAME INV_COR_NAME, SUM(COST) SUMA_PO_POKUPNI_CENI,
                   SUM(COST / WITH_VAT) SUMA_PO_POKUPNI_CENI_BEZ_DDS
            FROM (SELECT IIF(V.DOC_TYPE_ID IN (12, 13, 14), 2, V.DOC_TYPE_ID) DOC_TYPE_ID,
                         1 + IIF(D.IS_TAXED = 'T' AND FN_CHARGES_VAT(V.MOVED_AT), COALESCE(L.VAT, 0), 0) / 100 WITH_VAT,
                         V.QUANTITY * 1E0 / COALESCE(M.FACTOR, 1)
                             * (L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(V.MOVED_AT, L.ID))) COST
                  FROM INV_COR C
                  LEFT JOIN STOCK_MOVE V ON V.DOC_ID = C.ID AND V.SOURCE = 3  -- by its date it would read the sales too
                  LEFT JOIN DELIVERY_ITEM L ON L.ID = V.LOT_ID
                  LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                  LEFT JOIN MEASURE M ON M.ARTICLE_ID = V.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                  WHERE (C.DOCUMENT_DATE >= :SINCE AND C.DOCUMENT_DATE < :UNTIL
                         OR C.ID IN (SELECT INV_COR_ID FROM INV_COR_ITEM WHERE COUNTED_AT >= :SINCE AND COUNTED_AT < :UNTIL))
                    AND V.MOVED_AT + 0 >= :SINCE AND V.MOVED_AT + 0 < :UNTIL
                    AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE SRC_DOC_ID = C.ID))" +
                             Only("V.DOC_TYPE_ID + 0", Losses) + R"()
            LEFT JOIN N_INV_COR_TYPE T ON T.ID = DOC_TYPE_ID
            GROUP BY T.ID, T.NAME
            ORDER BY T.NAME)";
        AddQuery("Oborot",
                 R"(
            SELECT ROUND(COST, 2) SUMA_NA_POKUPKITE, ROUND(COST_NET, 2) SUMA_NA_POKUPKITE_BEZ_DDS,
                   GROSS + BONUS SUMA_PRODAVBI_BRUTO, ROUND(GROSS_NET + BONUS / 1.2E0, 2) SUMA_PRODAVBI_BRUTO_BEZ_DDS,
                   TOTAL + BONUS SUMA_OT_PRODAVBITE, ROUND(TOTAL_NET + BONUS / 1.2E0, 2) SUMA_OT_PRODAVBITE_BEZ_DDS
            FROM (SELECT COALESCE(COST, 0) COST, COALESCE(COST_NET, 0) COST_NET, COALESCE(GROSS, 0) GROSS,
                         COALESCE(GROSS_NET, 0) GROSS_NET, COALESCE(TOTAL, 0) TOTAL, COALESCE(TOTAL_NET, 0) TOTAL_NET
                  FROM )" +
                     SoldLines({}, {}, ", SUM(GROSS / WITH_VAT) GROSS_NET") + R"(),
                 (SELECT COALESCE(SUM((SELECT BONUS_AMOUNT FROM SP_GET_IS_FULLY_PAID_STATUS(S.ID))), 0) BONUS
                  FROM SALE S
                  WHERE :WITH_BONUS = 'T' AND S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2))",
                 P.Moments() + TParams{{"WITH_BONUS", FlagText(P.UseFixedBonusAmountData)}});
        AddSum("GoodsLost", AddQuery("InvCorRazhodi", Lost, P.Moments()), "SUMA_PO_POKUPNI_CENI_BEZ_DDS");
        AddExpenses(P, 0, "EXPENSE_COST");
    }
};

} // namespace

void RegisterRecapitulation()
{
    RegisterAskingReport<TStatistikaNaRazhoditeReportData>("Статистика на разходите");
    RegisterAskingReport<TRekapitulaciqReportData>("Рекапитулация");
}
