#pragma once

#include "Platform/reports/ReportPages.h"

// What a report offers to its layout: data sets, which the layout knows as pipelines, and single values, the
// user variables. Beside them every layout can print what the program knows of itself: "Computer",
// "Windows User", "Application", "Version", "Version long", "Version number 1" to "4", "Database",
// "Database User", "Report Name" and "Document Title".
//
//     Report.AddPipeline("Article", *Query);
//     Report.UserVariables = {{"StartDate", [this] { return Period().From; }}, ...};
class TDVReport {
public:
    struct TUserVariable {
        QString Name;
        std::function<QVariant()>
            Value; // asked while the pages are made; null leaves the layout's own default
    };

    QString ReportName;
    QString DocumentName;
    std::vector<TUserVariable> UserVariables;

    void AddPipeline(const QString& Name, TDataSet& DataSet) { FPipelines.push_back({Name, &DataSet}); }
    TDataSet* MainDataSet() const { return FPipelines.empty() ? nullptr : FPipelines.front().second; }

    // All that a layout can name, for those who write one.
    const std::vector<std::pair<QString, TDataSet*>>& Pipelines() const { return FPipelines; }
    static QStringList AppVariables();

    // The report has to outlive the pages.
    std::unique_ptr<TReportPages> MakePages(const QString& Layout, bool ForMatrixPrinter = false) const;

private:
    bool Variable(const QString& Name, QVariant& Value) const;

    std::vector<std::pair<QString, TDataSet*>> FPipelines;
};
