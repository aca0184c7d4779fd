#include "Library/Controls/DVObjectControls.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/sales/SalesReports.h"

namespace {

// Asks whose documents count, and of which kinds.
struct TDebtorsDialog : TRptCommonParamDialog {
    enum { AnyDocument, Sales, Protocols };
    PARAMETER(QDate, ToDate, "Към дата:", N18Date());
    PARAMETER(int, DocTypeID, "Документи:", AnyDocument,
              {{"Всички", AnyDocument}, {"Директни продажби", Sales}, {"Изписвания - протокол", Protocols}});

    explicit TDebtorsDialog(bool AtADate) : TRptCommonParamDialog({riOwn, riSaleType, riCustomer, riSort})
    {
        ToDate.Visible = AtADate;
        if (!AtADate)
            InputParams.insert(InputParams.begin(), riMonthToDate);
    }

    QString Where(const QString& DocType) const
    {
        const QList<int> Types[] = {{}, {1}, {10, 11}};
        return " WHERE TRUE" + Only("CUSTOMER_ID", CustomerID) + Only(DocType, Types[DocTypeID]) +
               OnlyStore("SALE_TYPE_ID", SaleTypeKey);
    }
};

struct TSalePaymentsParamDialog : TDebtorsDialog {
    TSalePaymentsParamDialog() : TDebtorsDialog(false) { SettingsName = "CustomerPayments"; }
};

class TSalePaymentsReportData : public TAskingReport<TSalePaymentsParamDialog> {
    void Prepare(const TSalePaymentsParamDialog& P) override
    {
        AddQuery("Plashtania_kum_klienti",
                 "SELECT * FROM SP_SPR_CUSTOMER_PAYMENTS(:START_DATE, :END_DATE)" + P.Where("DOC_TYPE_ID") +
                     " ORDER BY PAYMENT_DATE, CUSTOMER_NAME",
                 P.Days());
    }
};

template <bool Overdue>
struct TDateCustomerParamDialog : TDebtorsDialog {
    TDateCustomerParamDialog() : TDebtorsDialog(Overdue)
    {
        Caption = Overdue ? "Задължения на клиенти - просрочени" : "Задължения на клиенти - неплатени";
        SettingsName = Overdue ? "OverdueCustomers" : "UnpaidSales";
        SortFields = {{"DOCUMENT_NO", "По номер на продажбата/изписването"},
                      {"SALE_DATE", "По дата на продажбата/изписването"},
                      {"PAYMENT_DATE, SALE_DATE", "По дата на плащане"},
                      {"CUSTOMER_NAME, SALE_DATE", "По клиент"}};
        if (!Overdue)
            SortFields.push_back({"INVOICE_NO", "По номер на фактура"});
    }

    // No direct sale is the fund's: choosing the one drops the other.
    void InitForm() override
    {
        TDebtorsDialog::InitForm();
        auto* Type = GetForm()->template findChild<TDVObjectComboBox*>("cbSaleType");
        const auto Clash = [=, this] { return DocTypeID.Entered() == Sales && Type->KeyValue() == NZOKOnly; };
        DocTypeID.OnChanged = [=] {
            if (Clash())
                Type->SetKeyValue(BothStores);
        };
        QObject::connect(Type, &QComboBox::currentIndexChanged, Type, [=, this] {
            if (Clash())
                DocTypeID.Show(AnyDocument);
        });
    }
};

class TZadyljeniqNaKlientiteNeplateniReportData : public TAskingReport<TDateCustomerParamDialog<false>> {
    void Prepare(const TDateCustomerParamDialog<false>& P) override
    {
        AddQuery("DBZadyljeniqNaKilentiteNeplateni",
                 "SELECT * FROM SP_SPR_NEPLATENI_KL_ZADYLJENIQ(:START_DATE, :END_DATE, NULL)" +
                     P.Where("DOC_TYPE") + " ORDER BY " + P.SortExpression,
                 P.Days());
        AddCompany();
    }
};

class TZadyljeniqNaKlientiteProsro4eniKymDataReportData
    : public TAskingReport<TDateCustomerParamDialog<true>> {
    void Prepare(const TDateCustomerParamDialog<true>& P) override
    {
        AddQuery("DBZadyljeniqNaKlientiteProsro4eniKymData",
                 R"(SELECT SP.*, CAST(:AT_DATE AS DATE) - PAYMENT_DATE DAYS_LATE
                    FROM SP_SPR_NEPLATENI_KL_ZADYLJENIQ(DATE '1900-01-01', :AT_DATE, :AT_DATE) SP)" +
                     P.Where("DOC_TYPE") + " AND NOT_PAID > 0 AND PAYMENT_DATE < :AT_DATE ORDER BY " +
                     P.SortExpression,
                 {{"AT_DATE", P.ToDate()}});
        AddValues({{"Date", P.ToDate()}});
        AddCompany();
    }
};

} // namespace

void RegisterCustomerDebts()
{
    RegisterAskingReport<TSalePaymentsReportData>("Плащания от клиенти");
    RegisterAskingReport<TZadyljeniqNaKlientiteNeplateniReportData>("Задължения на клиенти - неплатени");
    RegisterAskingReport<TZadyljeniqNaKlientiteProsro4eniKymDataReportData>(
        "Задължения на клиенти - просрочени (към дата)");
}
