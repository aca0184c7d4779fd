#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/stock/StockReports.h"

namespace {

struct TInventorisationsParamDialog : TRptCommonParamDialog {
    PARAMETER(bool, HideIzpIBrakStoki, "Без изписани и бракувани стоки");

    TInventorisationsParamDialog() : TRptCommonParamDialog({riMonthToDate}) { SettingsName = "Inventories"; }
};

class TInventorisationsReportData : public TAskingReport<TInventorisationsParamDialog> {
    void Prepare(const TInventorisationsParamDialog& P) override
    {
        AddQuery(
            "Inventarizacii",
            R"(SELECT SP.*, (SELECT NAME FROM N_INV_COR_TYPE WHERE ID = SP.DOCUMENT_TYPE_ID) DOCUMENT_TYPE_NAME
                    FROM SP_SPR_INVENTORIZATION(NULL, :START_DATE, :END_DATE, :HIDE) SP
                    ORDER BY ARTICLE_CYR_NAME, DOCUMENT_DATE)",
            {{"START_DATE", P.StartDate},
             {"END_DATE", P.EndDate.addDays(1)},
             {"HIDE", FlagText(P.HideIzpIBrakStoki)}});
        AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");
    }
};

struct TVutreshnoDvijenieParamDialog : TRptCommonParamDialog {
    enum { Both, Receipts, Issues };
    PARAMETER(int, DocumentType, "Тип документ:", Both,
              {{"Всички", Both}, {"Заприходяване", Receipts}, {"Изписване", Issues}});
    PARAMETER(int, OwnSupplier, "Доставчик:", 0, AllOr(R"(SELECT ID, NAME
                       FROM SUPPLIER
                       WHERE BULSTAT = (SELECT NULLIF(BULSTAT, '') FROM COMPANY_DATA)
                          OR ID IN (SELECT SUPPLIER_ID FROM DELIVERY WHERE IS_FROM_OWN_FIRM = 'T')
                       ORDER BY NAME)"));
    PARAMETER(int, OwnCustomer, "Клиент:", 0, AllOr(R"(SELECT C.ID, C.NAME
                       FROM CUSTOMER C
                       JOIN INVOICE I ON I.ID = C.ID
                       WHERE I.BULSTAT = (SELECT NULLIF(BULSTAT, '') FROM COMPANY_DATA)
                       ORDER BY C.NAME)"));

    TVutreshnoDvijenieParamDialog() : TRptCommonParamDialog({riMonthToDate, riTimes, riOwn, riSort})
    {
        Caption = "Справка за вътрешния оборот";
        SettingsName = "InnerMovement";
        SortFields = {{"SP.DOC_TYPE, SP.DOCUMENT_NO, SP.DOCUMENT_DATE", "По номер на документа"},
                      {"SP.DOC_TYPE, SP.DOCUMENT_DATE", "По дата на документа"},
                      {"SP.AMOUNT DESC", "По стойност на документа"}};
    }

    void InitForm() override
    {
        TRptCommonParamDialog::InitForm();
        DocumentType.OnChanged = [this] {
            OwnSupplier.Control()->setEnabled(DocumentType.Entered() != Issues);
            OwnCustomer.Control()->setEnabled(DocumentType.Entered() != Receipts);
        };
        DocumentType.OnChanged();
    }
};

class TVutreshnoDvijenieReportData : public TAskingReport<TVutreshnoDvijenieParamDialog> {
    void Prepare(const TVutreshnoDvijenieParamDialog& P) override
    {
        AddQuery(
            "DBVutreshnoDvijenie",
            QString("SELECT SP.*, S.NAME SUPPLIER_NAME, C.NAME CUSTOMER_NAME") + AndStoreName +
                R"(FROM SP_SPR_INNER_MOVEMENT(:FIRST_MOMENT, :LAST_MOMENT, :RECEIPTS, :ISSUES, :SUPPLIER, :CUSTOMER) SP
                        LEFT JOIN SUPPLIER S ON S.ID = SP.SUPPLIER_ID
                        LEFT JOIN CUSTOMER C ON C.ID = SP.CUSTOMER_ID
                        ORDER BY )" +
                P.SortExpression,
            {{"FIRST_MOMENT", P.From()},
             {"LAST_MOMENT", QDateTime(P.EndDate, P.EndTime)},
             {"RECEIPTS", FlagText(P.DocumentType != P.Issues)},
             {"ISSUES", FlagText(P.DocumentType != P.Receipts)},
             {"SUPPLIER", P.OwnSupplier()},
             {"CUSTOMER", P.OwnCustomer()}});
    }
};

struct TCenorazpisDialog : TRptCommonParamDialog {
    PARAMETER(int, Store, "Тип:", FreeSaleOnly,
              {{"Свободна продажба", FreeSaleOnly}, {"Здравна каса", NZOKOnly}});

    TCenorazpisDialog() : TRptCommonParamDialog({riGroup, riOwn, riSort})
    {
        SettingsName = "PriceList";
        SortFields = {{"SP.ARTICLE_CYR_NAME", "Име на стоката"},
                      {"SP.ARTICLE_ID", "Номер на стоката"},
                      {"SP.ARTICLE_GROUP_NAME, SP.ARTICLE_CYR_NAME", "Име на стокова група"},
                      {"SP.SALE_PRICE DESC", "По продажни цени"},
                      {"PATIENT_PAYMENT DESC", "По доплащане от пациент"},
                      {"REIMBURSEMENT_NZOK DESC", "По реимбурсация"}};
    }
};

class TCenorazpisReportData : public TAskingReport<TCenorazpisDialog> {
    void Prepare(const TCenorazpisDialog& P) override
    {
        AddQuery("DBCenorazpis",
                 R"(SELECT SP.*, AN.NZOK_CODE, COALESCE(H.REINBURSEMENT, AN.REINBURSEMENT, 0) REIMBURSEMENT_NZOK,
                           MAXVALUE(SP.SALE_PRICE - COALESCE(H.REINBURSEMENT, AN.REINBURSEMENT, 0), 0) PATIENT_PAYMENT
                    FROM SP_SPR_CENORAZPIS(:STORE, :GROUP_ID) SP
                    LEFT JOIN ARTICLE_NZOK AN ON AN.ID = SP.ARTICLE_ID
                    LEFT JOIN NHIF_ART_NZOK_HIST H ON )" +
                     InFundListOf("CURRENT_DATE") + " ORDER BY " + P.SortExpression,
                 {{"STORE", P.Store()}, {"GROUP_ID", P.GroupIDs.isEmpty() ? QVariant() : P.GroupID}});
        AddValues(
            {{"SaleTypeID", P.Store()}, {"ArticleGroupID", P.GroupID}, {"ArticleGroupName", P.GroupName}});
    }
};

struct TOtkaziParamDialog : TRptCommonParamDialog {
    TOtkaziParamDialog() : TRptCommonParamDialog({riToday, riSaleOrDeliveryType, riGroup, riSort})
    {
        SettingsName = "Denials";
        SortFields = {{"ARTICLE_ID", "По номер на стока"},
                      {"NZOK_CODE", "По НЗОК код"},
                      {"ARTICLE_CYR_NAME", "По наименование"},
                      {"G.NAME", "По група стоки"},
                      {"TOTAL_QUANTITY", "По количество"}};
    }
};

class TOtkaziReportData : public TAskingReport<TOtkaziParamDialog> {
    void Prepare(const TOtkaziParamDialog& P) override
    {
        AddQuery("DBOtkazi",
                 R"(SELECT SP.*, G.NAME
                    FROM SP_SPR_DENIALS(:START_DATE, :END_DATE, :STORE, :GROUP_ID) SP
                    LEFT JOIN ARTICLE_GROUP G ON G.ID = SP.OUT_GROUP_ID
                    ORDER BY )" +
                     P.SortExpression,
                 {{"START_DATE", P.StartDate},
                  {"END_DATE", P.EndDate.addDays(1)},
                  {"STORE", P.SaleOrDeliveryType},
                  {"GROUP_ID", P.GroupIDs.value(0, -1)}});
        AddValues({{"DeliveryType", QStringList{"Всички", "Свободни продажби", "НЗОК"}[P.SaleOrDeliveryType]},
                   {"GroupID", P.GroupID}});
    }
};

} // namespace

void RegisterStockLists()
{
    RegisterAskingReport<TInventorisationsReportData>("Статистика на инвентаризациите");
    RegisterAskingReport<TVutreshnoDvijenieReportData>("Справка вътрешен оборот");
    RegisterAskingReport<TCenorazpisReportData>("Ценоразпис");
    RegisterAskingReport<TOtkaziReportData>("Откази");
}
