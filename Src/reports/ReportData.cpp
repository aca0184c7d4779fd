#include "Src/reports/ReportData.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/database/DataModule.h"
#include "Src/reports/ReportParameters.h"

#include <QCoreApplication>
#include <QThread>

#include <atomic>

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
    SharedReportParameters().SetParamDialogResult(true);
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
    constexpr int FirstRows = 5000;           // the rest is read while the user turns the pages
    constexpr int Unnoticed = 200, Turn = 20; // ms
    if (!FDatabase.IsConnected())
        return;
    TDVExecWaitForm Wait("Генериране на справка! Моля, изчакайте...");
    Wait.acCancel->setText("&Откажи");
    std::atomic<bool> IsStopped = false;
    std::exception_ptr Failure;
    const std::unique_ptr<QThread> Reader(QThread::create([&] {
        try {
            for (const auto& Query : FQueries) {
                if (IsStopped)
                    return;
                if (!Query->IsOpen())
                    Query->Open();
                Query->Fetch(FirstRows);
            }
        } catch (...) {
            Failure = std::current_exception();
        }
    }));
    Reader->start();
    if (!Reader->wait(Unnoticed)) {
        Wait.pbProgress->setRange(0, 0);
        Wait.SetShowProgress(true);
        Wait.SetAllowCancel(true);
        Wait.Show();
    }
    // A stop that comes between two statements meets nothing, so it is repeated.
    while (!Reader->wait(Turn)) {
        QCoreApplication::processEvents();
        IsStopped = Wait.Cancelled();
        if (IsStopped)
            FDatabase.CancelWork();
    }
    if (Wait.Cancelled())
        throw EAbort();
    if (Failure)
        std::rethrow_exception(Failure);
    // A preview may stay open all day, and until its snapshot ends the server keeps every old version of a
    // row.
    if (std::ranges::all_of(FQueries, [](const auto& Query) { return IsReadWhole(*Query); }))
        FTransaction.Commit();
}
