#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/purchases/PurchaseReports.h"
#include "Src/report-catalogue/purchases/SuppliersDialog.h"

#include <QListWidget>

namespace {

struct TStatistikaNaDostawkiteParamDialog : TDateSupplierParamDialog {
    TStatistikaNaDostawkiteParamDialog()
    {
        SettingsName = "DeliveryStatistics";
        NotRemembered = {"PaymentTypeID"};
        SortFields = {{"COALESCE(INV_COR_DOCUMENT_NO, DOCUMENT_NO) DESC, INV_COR_ID", "По номер на доставка"},
                      {"INVOICE_DATE DESC", "По дата на фактурата"},
                      {"TOTAL_BUY_PRICE DESC", "По сума покупни цени с ДДС"},
                      {"SUM_SALE_PRICE DESC", "По сума продажни цени с ДДС"},
                      {"AMOUNT_PAID", "По платена сума"},
                      {"SUM_SALE_PRICE - TOTAL_BUY_PRICE DESC", "По марж"}};
    }

    QString Purchases() const
    {
        return " FROM SP_SPR_DNEVNIK_NA_POKUPKITE(:START_DATE, :END_DATE) SP" + Where() +
               " AND IS_SALE_PRICE_COR_PROTOCOL = 'F' AND NOT IS_TRANSFER AND NOT IS_CREDIT_NOTE";
    }
};

class TStatistikaNaDostawkiteReportData : public TAskingReport<TStatistikaNaDostawkiteParamDialog> {
    void Prepare(const TStatistikaNaDostawkiteParamDialog& P) override
    {
        AddQuery("DBStatistikaNaDostawkite",
                 R"(SELECT SP.*,
                           (SELECT PAID
                            FROM SP_DELIVERY_DOCS_PAYMENT(SP.DELIVERY_DATE, SP.DELIVERY_DATE, SP.SUPPLIER_ID)
                            WHERE DOCUMENT_TYPE_ID = IIF(SP.INV_COR_ID IS NULL, 1, 2)
                              AND DOCUMENT_ID = COALESCE(SP.INV_COR_ID, SP.DELIVERY_ID)) AMOUNT_PAID)" +
                     P.Purchases() + " ORDER BY SUPPLIER_NAME, SUPPLIER_ID, DELIVERY_TYPE_ID, " +
                     P.SortExpression + ", DELIVERY_DATE, DELIVERY_ID, INV_COR_ID",
                 P.Days());
        AddValues(P.Values());
    }
};

struct TProfitabilityDialog : TStatistikaNaDostawkiteParamDialog {
    TProfitabilityDialog()
    {
        SettingsName = "ProfitabilityBySuppliers";
        SortFields = {{"TOTAL_SUPPLIER_PRICE DESC", "По сума по дост. цени с ДДС"},
                      {"TOTAL_BUY_PRICE DESC", "По сума по пок. цени с ДДС"},
                      {"DISCOUNT_SUM DESC", "По сума на ТО"},
                      {"DISCOUNT_PERCENT DESC", "По процент на ТО"},
                      {"SUPPLIER_NAME", "По доставчик"}};
    }
};

class TProfitabilityReportData : public TAskingReport<TProfitabilityDialog> {
    void Prepare(const TProfitabilityDialog& P) override
    {
        AddQuery("DBProfitability",
                 R"(SELECT SUPPLIER_ID, SUPPLIER_NAME, SUM(SUM_SUPPLIER_PRICE) TOTAL_SUPPLIER_PRICE,
                           SUM(TOTAL_BUY_PRICE) TOTAL_BUY_PRICE, SUM(SUM_SALE_PRICE) TOTAL_SALE_PRICE,
                           SUM(SUM_SUPPLIER_PRICE - TOTAL_BUY_PRICE) DISCOUNT_SUM,
                           100E0 * SUM(SUM_SUPPLIER_PRICE - TOTAL_BUY_PRICE)
                                 / NULLIF(SUM(SUM_SUPPLIER_PRICE), 0) DISCOUNT_PERCENT,
                           SUM(MARGIN) MARGIN)" +
                     P.Purchases() + " GROUP BY SUPPLIER_ID, SUPPLIER_NAME ORDER BY " + P.SortExpression,
                 P.Days());
        AddValues({{"DelTypeID", P.SaleOrDeliveryType}});
    }
};

struct TStatistikaNaDostawkitePoPoziciiParamDialog : TRptCommonParamDialog {
    enum { BySupplier, ByArticleGroup, NotGrouped };
    enum { ConsignmentOnly = 3 };
    PARAMETER(int, DeliveryType, "Тип:", BothStores,
              {{"Всички", BothStores},
               {"Само за свободна продажба", FreeSaleOnly},
               {"Само за здравна каса", NZOKOnly},
               {"Само консигнация", ConsignmentOnly}});
    PARAMETER(int, GroupType, "Групирай:", BySupplier,
              {{"По доставчик", BySupplier},
               {"По групи стоки", ByArticleGroup},
               {"Без групиране", NotGrouped}});

    TStatistikaNaDostawkitePoPoziciiParamDialog()
        : TRptCommonParamDialog(
              {riMonthToDate, riOwn, riSuppliers, riGroups, Forgotten(riArticles), riProducer, riSort})
    {
        SettingsName = "DeliveredPositions";
        OffersNotSalable = true;
        SortFields = {{"A.CYR_NAME", "По име на стока"},
                      {"Z.NZOK_CODE", "По НЗОК код"},
                      {"PACKS", "По доставено кол."},
                      {"A.CYR_NAME, PACKS", "По име на стока и Доставено кол."},
                      {"A.CYR_NAME, UNIT_BUY_PRICE DESC", "По име на стока и Ед. пок. цена"},
                      {"TOTAL_BUY_PRICE DESC", "По покупна цена с ДДС"},
                      {"MARGIN DESC", "По марж (Стойност)"}};
    }

    // Enables only the list of suppliers or groups by which the report groups.
    void InitForm() override
    {
        TRptCommonParamDialog::InitForm();
        GroupType.OnChanged = [this] {
            for (const auto& [Name, Type] :
                 {std::pair("lbSuppliers", BySupplier), {"lbGroups", ByArticleGroup}}) {
                auto* List = GetForm()->findChild<QListWidget*>(Name);
                List->setEnabled(GroupType.Entered() == Type);
                if (!List->isEnabled())
                    List->item(0)->setCheckState(Qt::Checked);
            }
        };
        GroupType.OnChanged();
    }
};

class TStatistikaNaDostawkitePoPoziciiReportData
    : public TAskingReport<TStatistikaNaDostawkitePoPoziciiParamDialog> {
    void Prepare(const TStatistikaNaDostawkitePoPoziciiParamDialog& P) override
    {
        const QString Sql = R"(
            SELECT SP.*, A.CYR_NAME ARTICLE_CYR_NAME, Z.NZOK_CODE, R.NAME SUPPLIER_NAME, G.ID ARTICLE_GROUP_ID,
                   G.NAME ARTICLE_GROUP_NAME
            FROM (SELECT %1 SUPPLIER_ID, ARTICLE_ID,
                         IIF(QUANTITY = 0, 0, UNIT_BUY_PRICE) + UNIT_DELTA_PRICE UNIT_BUY_PRICE,  -- or only the change of it
                         SUM(QUANTITY) QUANTITY, SUM(PACKS) PACKS, SUM(TOTAL_BUY_PRICE) TOTAL_BUY_PRICE,
                         SUM(TOTAL_BUY_PRICE / BOUGHT_WITH_VAT) TOTAL_BUY_PRICE_NO_VAT,
                         SUM(TOTAL_SALE_PRICE) TOTAL_SALE_PRICE, SUM(TOTAL_SALE_PRICE / SOLD_WITH_VAT) TOTAL_SALE_PRICE_NO_VAT,
                         SUM(MARGIN) MARGIN
                  FROM SP_SPR_STAT_NA_DOST_PO_POZICII(:START_DATE, :END_DATE)
                  WHERE NOT IS_TRANSFER %2
                  GROUP BY 1, 2, 3) SP
            LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID
            LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
            LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
            LEFT JOIN SUPPLIER R ON R.ID = SP.SUPPLIER_ID
            WHERE TRUE %3
            ORDER BY %4, A.CYR_NAME, A.ID, UNIT_BUY_PRICE DESC)";
        const QString Grouped[] = {"R.NAME, R.ID, ", "G.NAME, G.ID, ", ""};
        AddQuery("DBStatistikaNaDostawkitePoPozicii",
                 Sql.arg(P.GroupType == P.BySupplier ? "SUPPLIER_ID" : "CAST(NULL AS INTEGER)",
                         Only("SUPPLIER_ID", P.SupplierIDs) + Only("ARTICLE_ID", P.ArticleIDs) +
                             OnlyStore("DELIVERY_TYPE_ID", P.DeliveryType),
                         Only("A.GROUP_ID", P.GroupIDs) + Only("A.PRODUCER_ID", P.ProducerID),
                         Grouped[P.GroupType] + P.SortExpression),
                 P.Days());
        AddValues({{"Del_Type_ID", P.DeliveryType()},
                   {"UseGrouping", P.GroupType != P.NotGrouped},
                   {"GroupType", P.GroupType()},
                   {"ProducerID", P.ProducerID},
                   {"ProducerName", P.ProducerName}});
    }
};

struct TDeliveryCorrectionsParamDlg : TRptCommonParamDialog {
    PARAMETER(int, InvCorDocTypeID, "Тип :", 1,
              {{"Само за свободна продажба", 1}, {"Само за здравна каса", 6}});

    TDeliveryCorrectionsParamDlg() : TRptCommonParamDialog({riMonthToDate, riOwn, riSort})
    {
        Caption = "Стат. на кор. към доставки - по позиции";
        SettingsName = "DeliveryCorrections";
        SortFields = {{"SP.ARTICLE_ID", "По код на артикул"},
                      {"SP.ARTICLE_CYR_NAME", "По наименование"},
                      {"SP.AMOUNT DESC", "По стойност"}};
    }
};

class TDeliveryCorrectionsByPositionsReportData : public TAskingReport<TDeliveryCorrectionsParamDlg> {
    void Prepare(const TDeliveryCorrectionsParamDlg& P) override
    {
        AddQuery("plDeliveryCorrectionsByPositions", R"(
            SELECT C.ID INV_COR_ID, C.DOCUMENT_NO, C.DOCUMENT_DATE INV_COR_DOCUMENT_DATE, C.INVOICE_NO INV_COR_INVOICE_NO,
                   C.INVOICE_DATE INV_COR_INVOICE_DATE, D.DOCUMENT_NO CORRECTED_DOCUMENT_NO, R.NAME SUPPLIER_NAME,
                   SP.ARTICLE_ID, SP.ARTICLE_CYR_NAME, SP.PACKS PACK_QUANTITY, SP.BUY_PRICE UNIT_BUY_PRICE,
                   SP.DELTA_PRICE UNIT_DELTA_PRICE, SP.AMOUNT TOTAL_COR_PRICE,
                   SP.AMOUNT / (1 + IIF(D.IS_TAXED = 'T', COALESCE(L.VAT, 0), 0) / 100) TOTAL_COR_PRICE_NO_VAT,
                   SP.PARCEL_NO, SP.EXPIRY_DATE PARCEL_EXPIRY_DATE, S.NAME SHELF_NAME
            FROM INV_COR C
            LEFT JOIN SP_SPR_KOR_SKLAD_RAZPISKA(C.ID) SP ON TRUE
            LEFT JOIN DELIVERY_ITEM L ON L.ID = SP.LOT_ID
            LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
            LEFT JOIN SUPPLIER R ON R.ID = D.SUPPLIER_ID
            LEFT JOIN SHELF S ON S.ID = L.SHELF_ID
            WHERE C.DOCUMENT_DATE >= :SINCE AND C.DOCUMENT_DATE < :UNTIL AND C.DOCUMENT_TYPE_ID + 0 = :TYPE_ID
            ORDER BY C.DOCUMENT_NO DESC, )" + P.SortExpression,
                 P.Moments() + TParams{{"TYPE_ID", P.InvCorDocTypeID()}});
        AddValues({{"InvCorDocTypeID", P.InvCorDocTypeID()}});
    }
};

} // namespace

void RegisterDeliveryStatistics()
{
    RegisterAskingReport<TStatistikaNaDostawkiteReportData>("Статистика на доставките");
    RegisterAskingReport<TProfitabilityReportData>("Справка за рентабилност по доставчици");
    RegisterAskingReport<TStatistikaNaDostawkitePoPoziciiReportData>("Статистика на доставките по позиции");
    RegisterAskingReport<TDeliveryCorrectionsByPositionsReportData>(
        "Статистика на корекциите към доставки - по позиции");
}
