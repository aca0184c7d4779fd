#pragma once

#include "Platform/reports/ReportFiles.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Tests/Folders.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QDir>

#include <gmock/gmock-matchers.h>

// Runs a stored report with its stored layout and answers with all that it prints, one blank between the
// words. The pages stay in build/printed, to be looked at.
inline std::string Printed(const QString& Name, QObject* Context = nullptr)
{
    InstallReports();
    RegisterReportCatalogue();
    TReportController Controller(nullptr);
    const QVariantList Stored =
        GetQueryValue("SELECT DATACLASS, TEMPLATE FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", Name}})
            .toList();
    Controller.Context = Context;
    const auto Data = Controller.CreateReportDataModule(Stored.value(0).toString(), Name);
    const QString Layout = QString::fromUtf8(Stored.value(1).toByteArray());
    QDir().mkpath(BuildPath("printed"));
    SavePdf(*Data->Report.MakePages(Layout), BuildPath("printed") + '/' + Name + ".pdf");
    return MatrixText(*Data->Report.MakePages(Layout, true)).simplified().toStdString();
}
