#include "Library/Controls/DVObjectControls.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/parameters/ReportLookups.h"
#include "Src/report-catalogue/sales/SalesReports.h"
#include "Src/report-catalogue/sales/SoldLines.h"

#include <QListWidget>

namespace {

QString OfChosenArticles(const TReportChoices& P)
{
    return OfArticles(Only("A.GROUP_ID", P.GroupIDs) + Only("A.PRODUCER_ID", P.ProducerID));
}

template <bool WithEdits>
struct TByDaysDialog : TRptCommonParamDialog {
    TByDaysDialog()
        : TRptCommonParamDialog({riMonthToDate, riGroup, riProducer, riSaleOrDeliveryType, riSort})
    {
        SettingsName = WithEdits ? "RealisationWithEdits" : "RealisationByDays";
        SortFields = {{"SALE_DAY", "По дата"},
                      {"SP.TOTAL DESC", "По сума от продажбите"},
                      {"PACKS DESC", "По количество продажбите"},
                      {"PROFIT DESC", "По сума печалба"}};
    }
};

// The edits are the credit notes of the day; every other sum is what they leave.
template <bool WithEdits>
class TRealisationByDays : public TAskingReport<TByDaysDialog<WithEdits>> {
    void Prepare(const TByDaysDialog<WithEdits>& P) override
    {
        const QString Days =
            SoldLines("SALE_DAY", OnlyStore("N_SALE_TYPE_ID", P.SaleOrDeliveryType) + OfChosenArticles(P),
                      R"(, SUM(IIF(IS_TICKET_PRINTED = 'T', CLIENT, 0)) SUMA_FISKALEN_BON,
                           SUM(IIF(IS_TICKET_PRINTED = 'T', CLIENT / WITH_VAT, 0)) SUMA_FISKALEN_BON_BEZ_DDS,
                           SUM(IIF(SALE_COR_ID IS NULL, 0, TOTAL)) SUMA_OT_MODIFIKACII)");
        this->AddQuery(WithEdits ? "DBRealizaciqZaPeriodOtVremePoDniWithEdits"
                                 : "DBRealizaciqZaPeriodOtVremePoDni",
                       R"(SELECT SALE_DAY SALE_DATE, SALE_DAY - EXTRACT(DAY FROM SALE_DAY) + 1 GroupingMonth,
                                 PACKS KOLI4SETWO_PRODADENO, SUMA_OT_MODIFIKACII, PROFIT,
                                 TOTAL SUMA_PROD, TOTAL_NET SUMA_PROD_BEZ_DDS,
                                 COST SUMA_PROD_PO_POKUPNI, COST_NET SUMA_PROD_PO_POKUPNI_BEZ_DDS,
                                 FUND + VETERAN SUMA_NZOK_REIMBURSACIQ,
                                 TOTAL_NET - CLIENT_NET SUMA_NZOK_REIMBURSACIQ_BEZ_DDS,
                                 SUMA_FISKALEN_BON, SUMA_FISKALEN_BON_BEZ_DDS,
                                 CLIENT - SUMA_FISKALEN_BON SUMA_BEZ_FISKALEN_BON,
                                 CLIENT_NET - SUMA_FISKALEN_BON_BEZ_DDS SUMA_BEZ_FISKALEN_BON_BEZ_DDS
                          FROM )" +
                           Days + " ORDER BY " + P.SortExpression,
                       P.Moments());
        this->AddValues({{"SaleTypeID", P.SaleOrDeliveryType},
                         {"GroupID", P.GroupID},
                         {"OrderByField", P.SortExpression},
                         {"IsByDate", P.SortIndex == 0}});
    }
};

QString SoldArticles(const QString& Where, const QString& Order)
{
    return R"(SELECT SP.*, A.CYR_NAME ARTICLE_CYR_NAME, A.GROUP_ID ARTICLE_GROUP_ID, G.NAME ARTICLE_GROUP_NAME,
                     100 * PROFIT / NULLIF(ROUND(COST_NET, 6), 0) K_RENTABILITY
              FROM )" +
           SoldLines("ARTICLE_ID", Where) + R"(
              LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID
              LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
              ORDER BY )" +
           Order;
}

struct TByPositionsDialog : TRptCommonParamDialog {
    TByPositionsDialog()
        : TRptCommonParamDialog({riMonthToDate, riGroups, riProducer, riSaleOrDeliveryType, riSort})
    {
        SettingsName = "RealisationByPositions";
        SortFields = {{"G.NAME, A.CYR_NAME", "По група и наименование на стоката"},
                      {"A.GROUP_ID, A.CYR_NAME", "По стокова група и стоки"},
                      {"TOTAL DESC", "По сума от продажбите"},
                      {"PACKS DESC", "По прод. кол"}};
    }
};

class TRealizaciqZaPeriodOtVremePoPoziciiReportData : public TAskingReport<TByPositionsDialog> {
    void Prepare(const TByPositionsDialog& P) override
    {
        AddQuery("DBRealizaciqZaPeriodOtVremePoPozicii",
                 SoldArticles(OnlyStore("DELIVERY_TYPE_ID", P.SaleOrDeliveryType) + OfChosenArticles(P),
                              P.SortExpression),
                 P.Moments());
        AddValues({{"SaleTypeID", P.SaleOrDeliveryType}, {"IsByGroups", P.SortIndex < 2}});
    }
};

struct TProfitabilityByArticlesParamDialog : TRptCommonParamDialog {
    TProfitabilityByArticlesParamDialog()
        : TRptCommonParamDialog({riMonthToDate, riTimes, riGroups, riProducer, riArticle, riSaleType, riSort})
    {
        SettingsName = "ProfitabilityByArticles";
        SortFields = {{"A.CYR_NAME", "Наименование"},
                      {"COST", "Сума по покупни цени с включена ТО"},
                      {"TOTAL", "Сума по продажни цени с включена ТО"},
                      {"G.NAME, A.CYR_NAME", "Наименование на групата"},
                      {"PACKS", "Продадено количество в опаковки"},
                      {"K_RENTABILITY", "Коеф. на рентабилност"}};
    }

    // An article brings its producer with it, and goes when its group is no longer among the ticked ones.
    void InitForm() override
    {
        TRptCommonParamDialog::InitForm();
        auto* Producer = GetForm()->findChild<TDVObjectComboBox*>("cbProducer");
        auto* Article =
            static_cast<TLookupField*>(GetForm()->findChild<QWidget*>("edArticle")->parentWidget());
        const auto Follow = [=](const TLookupField::TFound& Chosen) {
            if (Chosen) {
                const QVariant Own =
                    GetQueryValue("SELECT PRODUCER_ID FROM ARTICLE WHERE ID = :ID", {{"ID", Chosen->No}});
                Producer->SetKeyValue(Own.isNull() ? All : Own.toInt());
            } else if (!Producer->isEnabled()) {
                Producer->SetKeyValue(All);
            }
            Producer->setEnabled(!Chosen);
            return Chosen;
        };
        Article->Find = [=, Find = Article->Find](const QString& Typed) {
            Follow({});
            return Follow(Find(Typed));
        };
        Article->Pick = [=, Pick = Article->Pick](int Current) {
            Follow({});
            const TLookupField::TFound Picked = Pick(Current);
            Follow(Picked ? Picked : Article->Record());
            return Picked;
        };
        QObject::connect(
            GetForm()->findChild<QListWidget*>("lbGroups"), &QListWidget::itemChanged, Article, [=, this] {
                if (Article->Record())
                    Article->Show(
                        Follow(TReportArticles{.GroupIDs = Entered().GroupIDs}.Load(Article->Record()->No)));
            });
        Follow(Article->Record());
    }
};

class TProfitabilityByArticlesReportData : public TAskingReport<TProfitabilityByArticlesParamDialog> {
    void Prepare(const TProfitabilityByArticlesParamDialog& P) override
    {
        AddQuery("DBProfitabilityByArticles",
                 SoldArticles(OnlyStore("N_SALE_TYPE_ID", P.SaleTypeKey) + Only("ARTICLE_ID", P.ArticleID) +
                                  OfChosenArticles(P),
                              P.SortExpression),
                 P.Moments());
        AddValues({{"StartDateTime", P.From()},
                   {"EndDateTime", QDateTime(P.EndDate, P.EndTime)},
                   {"SaleTypeID", P.SaleTypeKey},
                   {"ArticleName", P.ArticleID == P.All ? "Всички" : P.ArticleName},
                   {"ProducerName", P.ProducerName}});
    }
};

} // namespace

void RegisterRealisation()
{
    RegisterAskingReport<TRealisationByDays<false>>("Реализация за период от време - По дни");
    RegisterAskingReport<TRealisationByDays<true>>("Реализация за период от време - По дни с редакции");
    RegisterAskingReport<TRealizaciqZaPeriodOtVremePoPoziciiReportData>(
        "Реализация за период от време - По позиции");
    RegisterAskingReport<TProfitabilityByArticlesReportData>("Справка за рентабилност по стоки");
}
