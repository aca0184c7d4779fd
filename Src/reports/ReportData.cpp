#include "Src/reports/ReportData.h"

#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/reports/ReportParameters.h"

#include <algorithm>

// Long texts and pictures are read only when they are printed.
static bool IsReadWhole(const TDataSet& Query)
{
    return !Query.HasMore() && std::ranges::none_of(Query.FieldDefs(), [](const TFieldDef& Field) {
        return Field.Type == TFieldType::Memo || Field.Type == TFieldType::Blob;
    });
}

void TDVReportTempData::Confirmed(bool Confirmed)
{
    if (!Confirmed)
        throw EAbort();
    SharedReportParameters().IsDialogConfirmed = true;
}

TTransaction& TDVReportData::Transaction()
{
    if (!TempData)
        return DM->MainTransaction;
    if (!FDatabase.IsConnected()) {
        FDatabase.ConnectLike(DM->MainDatabase);
        FDatabase.WatchServer();
    }
    return FTransaction;
}

TQuery& TDVReportData::AddQuery(const QString& Pipeline, const QString& Sql, const TParams& Params)
{
    auto Made = std::make_unique<TQuery>(Transaction(), Sql);
    TQuery& Query = *Made;
    for (const auto& [Name, Value] : Params)
        Query.SetParam(Name, Value);
    AddRows(Pipeline, std::move(Made));
    return Query;
}

void TDVReportData::AddRows(const QString& Pipeline, std::unique_ptr<TDataSet> Rows)
{
    Report.AddPipeline(Pipeline, *FQueries.emplace_back(std::move(Rows)));
}

void TDVReportData::OpenQueries()
{
    constexpr int FirstRows = 5000; // the rest is read while the user turns the pages
    if (!FDatabase.IsConnected())
        return;
    DoLongWork(FDatabase, "Генериране на справка! Моля, изчакайте...", [this] {
        for (const auto& Query : FQueries) {
            if (!Query->IsOpen())
                Query->Open();
            Query->Fetch(FirstRows);
        }
    });
    // A preview may stay open all day, and until its snapshot
    // ends the server keeps every old version of a row.
    if (std::ranges::all_of(FQueries, [](const auto& Query) { return IsReadWhole(*Query); }))
        FTransaction.Commit();
}
