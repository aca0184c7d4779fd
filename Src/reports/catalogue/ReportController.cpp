#include "Src/reports/catalogue/ReportController.h"

#include "Library/messages/WaitForm.h"
#include "Platform/db/Statement.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"

#include <algorithm>

TReportController* ReportController = nullptr;

TReportController::TReportController(QWidget* Owner) : QObject(Owner)
{
    Check(!ReportController, "Class TReportController can be instantiated only once!");
    ReportController = this;
    FExternal.ProgName = "TVN2ReportController.exe";
    FExternal.WaitMessage = "В изчакване...";
    FExternal.CancelText = "&Не чакай";
    FExternal.SetAllowCancel(true);
    FExternal.Wait = true;
    FExternal.Timeout = 1;
    LoadReports();
}

TReportController::~TReportController()
{
    ReportController = nullptr;
}

void TReportController::LoadReports()
{
    FReports.clear();
    ForEachRow(DM->MainTransaction,
               R"(
        SELECT ID, MENU_ITEM_NAME, DATACLASS, REPORT_NAME, OBJECT_ID, IS_STATIC
        FROM REPORT
        WHERE DATACLASS IS NOT NULL)",
               {}, [&](const TStatement& Row) {
                   FReports.push_back({Row.Value(0).toInt(), Row.Value(1).toString(), Row.Value(2).toString(),
                                       Row.Value(3).toString(), Row.Value(4),
                                       IsTrue(Row.Value(5).toString())});
               });
    ReportsChanged();
}

void TReportController::ReportsChanged() const
{
    if (OnReportsChanged)
        OnReportsChanged();
}

const TReport& TReportController::GetReport(int Position) const
{
    if (Position < 0 || Position >= ReportCount())
        throw EError(Format("Invalid report index (%d) !", {Position}));
    return FReports[static_cast<size_t>(Position)];
}

int TReportController::IndexOfReportID(int ID) const
{
    const auto Found =
        std::find_if(FReports.begin(), FReports.end(), [&](const TReport& Each) { return Each.ID == ID; });
    return Found == FReports.end() ? -1 : static_cast<int>(Found - FReports.begin());
}

int TReportController::IndexOfReportName(const QString& Name) const
{
    const auto Found = std::find_if(FReports.begin(), FReports.end(),
                                    [&](const TReport& Each) { return Each.ReportName == Name; });
    return Found == FReports.end() ? -1 : static_cast<int>(Found - FReports.begin());
}

int TReportController::GetReportID(const QString& Name) const
{
    const int Position = IndexOfReportName(Name);
    return Position < 0 ? -1 : GetReport(Position).ID;
}

static bool MayUse(const TReport& Report)
{
    return Report.ObjectID.isNull() || UserHasRight(GetCurrentUserID(), Report.ObjectID.toInt());
}

const TReport& TReportController::Allowed(int Position) const
{
    if (Position < 0 || Position >= ReportCount())
        throw EError(
            Format("Не съществува справка с индекс %d! Вероятно справките не са заредени.", {Position}));
    const TReport& Report = GetReport(Position);
    if (!MayUse(Report))
        throw EError(
            Format("Нямате право на достъп до справка:\r\n\"%s\"\r\nОбърнете се към вашия управител, за да "
                   "ви даде право.",
                   {Report.ReportName}));
    return Report;
}

void TReportController::DemandDataClass(const QString& DataClass) const
{
    const TReport* Refused = nullptr;
    for (const TReport& Each : FReports)
        if (Each.DataClass == DataClass) {
            if (MayUse(Each))
                return;
            Refused = &Each;
        }
    if (Refused)
        Allowed(IndexOfReportID(Refused->ID));
}

void TReportController::ShowReportWait()
{
    FWait = std::make_unique<TDVExecWaitForm>("Генериране на справка! Моля, изчакайте...");
    FWait->Show();
}

void TReportController::HideReportWait()
{
    FWait.reset();
}
