#include "Src/reports/NamedReports.h"

#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/reports/catalogue/ReportController.h"

#include <QGuiApplication>

static bool MayDesignReports()
{
    return !N18Mode && UserHasRight(GetCurrentUserID(), raReports) &&
           UserHasRight(GetCurrentUserID(), raEditReports);
}

void RunNamedReport(const QString& Title, Qt::KeyboardModifiers DesignerKeys, const QString& Text)
{
    const int Position = ReportController->IndexOfReportName(Title);
    if (Position < 0) {
        ReportController->Context = nullptr;
        throw EError("Справката не може да бъде намерена!");
    }
    if (QGuiApplication::keyboardModifiers() == DesignerKeys && MayDesignReports())
        ReportController->EditReport(Position, Text);
    else
        ReportController->PreviewReportWithText(Position, true, Text);
}

void PrintNamedDocument(const QString& Title, QObject& Document)
{
    ReportController->Context = &Document;
    RunNamedReport(Title);
}
