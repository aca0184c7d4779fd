#include "Src/reports/ReportData.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/reports/ReportParameters.h"

void TDVReportTempData::Confirmed(bool Confirmed)
{
    if (!Confirmed)
        throw EAbort();
    SharedReportParameters().SetParamDialogResult(true);
}

TQuery& TDVReportData::AddQuery(const QString& Pipeline, const QString& Sql, const TParams& Params)
{
    TQuery& Query = *FQueries.emplace_back(CreateQuery(Sql, Params));
    Report.AddPipeline(Pipeline, Query);
    return Query;
}
