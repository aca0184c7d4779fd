#include "Src/report-catalogue/common/StockChoices.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

QString OnlyStore(const QString& Column, int Store)
{
    if (Store == TReportChoices::BothStores)
        return {};
    return Only(Column, Store == TReportChoices::FreeSaleOnly ? QList<int>{1, 3} : QList<int>{Store});
}

TParams StoreRange(int Store)
{
    const bool IsAll = Store == TReportChoices::BothStores;
    return {{"FROM_DEL_TYPE_ID", IsAll ? 1 : Store}, {"TO_DEL_TYPE_ID", IsAll ? 3 : Store}};
}

const char AndStoreName[] =
    ", (SELECT NAME FROM N_DELIVERY_TYPE WHERE ID = SP.DELIVERY_TYPE_ID) DELIVERY_TYPE_NAME ";

QString OnlySalable(bool Only)
{
    return Only ? " AND ARTICLE_IS_SALABLE = 'T'" : "";
}

TParams SalableValues(bool Only)
{
    const bool Strike = AppOptions->AdvancedOptions()->StrikeNotSalableArticlesInStokovaNali4nostReports();
    return {{"OnlySalableArticles", FlagText(Only)}, {"StrikeNotSalableArticles", FlagText(Strike)}};
}
