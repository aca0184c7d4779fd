#include "Src/reports/Reports.h"

#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/layouts/LayoutExpressions.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/ReportClasses.h"

namespace {

int Find(const QString& Name, QObject* Context)
{
    const int Position = ReportController->IndexOfReportName(Name);
    if (Position < 0)
        throw EError("Няма справка „" + Name + "“. Обновете списъка на справките.");
    ReportController->Context = Context;
    return Position;
}

} // namespace

void PreviewReport(const QString& Name, QObject* Context, bool ShowPrintDialog)
{
    ReportController->PreviewReport(Find(Name, Context), ShowPrintDialog);
}

void PrintReport(const QString& Name, QObject* Context, bool ShowPrintDialog)
{
    ReportController->PrintReport(Find(Name, Context), ShowPrintDialog);
}

void PreviewList(const QString& Name, int Kind, TGrid& Grid)
{
    TNomenclatureReportContext List(Kind, Grid);
    PreviewReport(Name, &List);
}

void StartReports(QWidget* MainWindow)
{
    if (ReportController)
        return RefreshReports();
    InstallReports();
    new TReportController(MainWindow);
}

void RefreshReports()
{
    ReportController->LoadReports();
}

void InstallReports()
{
    InstallLayoutExpressions();
    if (!IsReportDataClassRegistered("Номенклатури"))
        RegisterReportDataClassNoParams<TNomenclatureReportData>("Номенклатури");
}
