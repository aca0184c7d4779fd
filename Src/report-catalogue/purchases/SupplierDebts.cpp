#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/purchases/PurchaseReports.h"
#include "Src/report-catalogue/purchases/SuppliersDialog.h"

namespace {

struct TSupplierDebtsDialog : TDateSupplierParamDialog {
    TSupplierDebtsDialog()
    {
        SortFields = {{"DOCUMENT_NO", "По номер на доставката"},
                      {"DEL_DATE", "По дата на доставка"},
                      {"PAYMENT_DATE", "По дата на плащане"},
                      {"SUPPLIER_NAME", "По доставчик"},
                      {"INVOICE_NO", "По номер на фактура"}};
    }

    QString Sql(const QString& Arguments, const QString& Conditions) const
    {
        return R"(SELECT SP.*, T.NAME PAYMENT_TYPE_NAME
                  FROM SP_SPR_DELPEY_NEPL_ZADYLJ()" +
               Arguments + R"() SP
                  LEFT JOIN N_DEL_PAYMENT_TYPE T ON T.ID = SP.DEL_PAYMENT_TYPE_ID)" +
               Where() + Conditions + " ORDER BY " + SortExpression + ", DOCUMENT_TYPE_ID, ORIG_DOCUMENT_ID";
    }
};

struct TOverdueDialog : TSupplierDebtsDialog {
    PARAMETER(QDate, ToDate, "Към дата:", N18Date());
    PARAMETER(bool, ShowZeroDuties, "Покажи нулевите дължими суми");

    TOverdueDialog()
    {
        Caption = "Задължения към доставчиците - просрочени";
        SettingsName = "OverdueDeliveries";
        InputParams = {riOwn, riSuppliers, riSaleOrDeliveryType, riSort};
    }

    TLayoutRows Rows() const override // the date leads
    {
        TLayoutRows Own = TSupplierDebtsDialog::Rows();
        std::ranges::rotate(Own, Own.begin() + 1);
        return Own;
    }
};

class TZadyljeniqKymDostav4iciteProsro4eniKymDataReportData : public TAskingReport<TOverdueDialog> {
    void Prepare(const TOverdueDialog& P) override
    {
        AddQuery(
            "DBZadyljeniqKymDostav4iciteProsro4eniKymData",
            P.Sql("DATE '1900-01-01', :AT_DATE, :AT_DATE",
                  QString(" AND PAYMENT_DATE < :AT_DATE") + (P.ShowZeroDuties ? "" : " AND NOT_PAID <> 0")),
            {{"AT_DATE", P.ToDate()}});
        AddValues(P.Values() + TParams{{"Date", P.ToDate()}});
        AddCompany();
    }
};

struct TUnpaidDialog : TSupplierDebtsDialog {
    PARAMETER(bool, FilterByPaymentDate, "Филтрирай датата на падежа");

    TUnpaidDialog()
    {
        Caption = "Задължения към доставчиците - неплатени";
        SettingsName = "UnpaidDeliveries";
        NotRemembered = {"FilterByPaymentDate"};
    }
};

class TZadyljeniqKymDostav4iciteNeplateniReportData : public TAskingReport<TUnpaidDialog> {
    void Prepare(const TUnpaidDialog& P) override
    {
        AddQuery("DBZadyljeniqKymDostav4iciteNeplateni",
                 P.FilterByPaymentDate
                     ? P.Sql("DATE '1900-01-01', DATE '9999-01-01', NULL",
                             " AND NOT_PAID <> 0 AND PAYMENT_DATE BETWEEN :START_DATE AND :END_DATE")
                     : P.Sql(":START_DATE, :END_DATE, NULL", " AND NOT_PAID <> 0"),
                 P.Days());
        AddValues(P.Values() + TParams{{"FilterByPaymentDate", FlagText(P.FilterByPaymentDate)}});
        AddCompany();
    }
};

} // namespace

void RegisterSupplierDebts()
{
    RegisterAskingReport<TZadyljeniqKymDostav4iciteProsro4eniKymDataReportData>(
        "Задължения към доставчиците - Към дата просрочени");
    RegisterAskingReport<TZadyljeniqKymDostav4iciteNeplateniReportData>(
        "Задължения към доставчиците - Неплатени");
}
