#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/purchases/PurchaseReports.h"
#include "Src/report-catalogue/purchases/SuppliersDialog.h"

namespace {

struct TLedgerDialog : TDateSupplierParamDialog {
    PARAMETER(bool, ShowInnerMovements, "Включи доставки от вътрешни доставчици");
    PARAMETER(bool, IncludeSalePriceChanges, "Включвай протоколите за промяна на продажни цени");
    PARAMETER(bool, EnableSupplierGrouping, "Групирай по доставчик", true);

    TLedgerDialog() { IncludeSalePriceChanges.Visible = false; }
};

template <typename TDialog>
class TLedger : public TAskingReport<TDialog> {
protected:
    void AddLedger(const QString& Pipeline, const TLedgerDialog& P)
    {
        const bool IsForAccountant = P.IncludeSalePriceChanges.Visible; // only he deducts tax
        QString Sql =
            "SELECT * FROM SP_SPR_DNEVNIK_NA_POKUPKITE(:START_DATE, :END_DATE, :PRODUCER_ID, :AS_INVOICED) SP" +
            P.Where();
        if (!P.IncludeSalePriceChanges)
            Sql += " AND IS_SALE_PRICE_COR_PROTOCOL = 'F'";
        if (!IsForAccountant)
            Sql += " AND NOT IS_CREDIT_NOTE";
        if (!P.ShowInnerMovements)
            Sql += " AND NOT IS_INNER";
        this->AddQuery(Pipeline,
                       Sql + " ORDER BY " + (P.EnableSupplierGrouping ? "SUPPLIER_NAME, SUPPLIER_ID, " : "") +
                           P.SortExpression + ", DELIVERY_DATE, DELIVERY_ID, INV_COR_ID",
                       P.Days() + TParams{{"PRODUCER_ID", P.ProducerID == P.All ? QVariant() : P.ProducerID},
                                          {"AS_INVOICED", IsForAccountant}});
        this->AddValues(P.Values() + TParams{{"EnableSupplierGrouping", FlagText(P.EnableSupplierGrouping)},
                                             {"ProducerID", P.ProducerID},
                                             {"ProducerName", P.ProducerName}});
        this->AddCompany();
    }
};

struct TPurchasesDialog : TLedgerDialog {
    TPurchasesDialog()
    {
        SettingsName = "PurchaseLedger";
        InputParams.insert(InputParams.begin() + 2, riProducer);
        SortFields = {{"DELIVERY_DATE", "По дата на доставка"},
                      {"DOCUMENT_NO", "По номер на доставката"},
                      {"USER_NAME", "По дилър"},
                      {"TOTAL_BUY_PRICE", "По стойност пок. цени"},
                      {"SUPPLIER_NAME, SUPPLIER_ID", "По доставчик"},
                      {"INVOICE_NO", "По номер на фактура"}};
    }

    // The caption is still the name of the report here. Only
    // the accountant's report asks for changes of prices.
    void Preset(QObject*)
    {
        IncludeSalePriceChanges.Visible = Caption == "Дневник на покупките - счетоводен";
        Caption = "Дневник на покупките";
    }
};

class TDnevnikNaPokupkiReportData : public TLedger<TPurchasesDialog> {
    void Prepare(const TPurchasesDialog& P) override { AddLedger("DBDnevnikNaPokupki", P); }
};

struct TRebatesDialog : TLedgerDialog {
    TRebatesDialog()
    {
        Caption = "Дневник на покупките";
        SettingsName = "RebateLedger";
        SortFields = {{"DELIVERY_DATE", "По дата на доставка"},
                      {"DOCUMENT_NO", "По номер на доставката"},
                      {"SUM_RABAT_BUY_PRICE", "По стойност на рабата"},
                      {"SUPPLIER_NAME, SUPPLIER_ID", "По доставчик"},
                      {"INVOICE_NO", "По номер на фактура"}};
    }
};

class TDnevnikNaPokupkiRabatReportData : public TLedger<TRebatesDialog> {
    void Prepare(const TRebatesDialog& P) override { AddLedger("DBDnevnikNaPokupkiRabat", P); }
};

} // namespace

void RegisterPurchaseLedgers()
{
    RegisterAskingReport<TDnevnikNaPokupkiReportData>("Дневник на покупките");
    RegisterAskingReport<TDnevnikNaPokupkiRabatReportData>("Дневник на покупките - рабат");
}
