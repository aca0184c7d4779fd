#include "Src/reports/catalogue/ReportController.h"

#include "Platform/db/DatabaseError.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/UserRights.h"
#include "Src/reports/layouts/ReportDesigner.h"
#include "Src/reports/ReportClasses.h"

#include <QScopeGuard>

namespace {

bool HasTemplate(int ID)
{
    return QueryHasRows("SELECT ID FROM REPORT WHERE ID = :ID AND OCTET_LENGTH(TEMPLATE) > 0", {{"ID", ID}});
}

} // namespace

QString TReportController::StoredLayout(const QString& ReportName)
{
    const QByteArray Stored =
        GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", ReportName}})
            .toByteArray();
    return Stored.contains('\0') ? QString() : QString::fromUtf8(Stored);
}

void TReportController::DesignReport(bool LoadTemplate, const QString& MenuCaption, const QString& ReportName,
                                     const QString& DataClass)
{
    const auto Forget = qScopeGuard([this] { Context = nullptr; });
    std::unique_ptr<TDVReportData> Data;
    try {
        Data = CreateReportDataModule(DataClass, ReportName);
    } catch (const ENoDocument&) { // the layout can be written without a document
        Data = std::make_unique<TDVReportData>();
        Data->Report.ReportName = ReportName;
    }
    Data->Report.DocumentName = MenuCaption;
    Data->OpenQueries();
    const auto Read = [&ReportName] {
        return GetQueryValue("SELECT ID, TEMPLATE FROM REPORT WHERE REPORT_NAME = :NAME",
                             {{"NAME", ReportName}})
            .toList();
    };
    QByteArray Seen = Read().value(1).toByteArray();
    TReportDesigner Designer(Data->Report, LoadTemplate ? StoredLayout(ReportName) : QString());
    Designer.OnSave = [&](const QString& Text) {
        ChangeDatabase({lkSettings}, [&] {
            const QVariantList Stored = Read();
            if (Stored.isEmpty())
                throw EError("Справката междувременно е изтрита и бланката няма къде да се запише.");
            if (Stored[1].toByteArray() != Seen)
                throw EError("Междувременно бланката е променена на друго работно място. Копирайте вашия "
                             "текст, отворете я наново и го добавете.");
            ExecSQL("UPDATE REPORT SET TEMPLATE = :TEMPLATE, IS_MODIFIED = 'T' WHERE ID = :ID",
                    {{"TEMPLATE", Text.toUtf8()}, {"ID", Stored[0]}});
        });
        Seen = Text.toUtf8();
    };
    Designer.ShowModal();
}

void TReportController::EditReport(int Position, const QString& Text)
{
    const auto Forget = qScopeGuard([this] { Context = nullptr; });
    const TReport Report = Allowed(Position);
    if (IsExternalDataClass(Report.DataClass))
        return DesignOutside(Position, Text);
    DesignReport(true, Report.MenuItemName, Report.ReportName, Report.DataClass);
}

void TReportController::DesignOutside(int Position, const QString& Text)
{
    RunExternalReportTool(true, Position, "Screen", true, Text);
    LoadReports();
}

// The report gets a right of its own from the start: others see it while it is still designed.
void TReportController::AddReport(const QVariant& ParentName, const QString& MenuCaption,
                                  const std::optional<QByteArray>& Template, bool IsStatic,
                                  const QString& ReportName, const QString& DataClass)
{
    DemandDataClass(DataClass); // a new report is no way around the rights of the others
    const bool IsExternal = IsExternalDataClass(DataClass);
    if (!IsExternal && !IsReportDataClassRegistered(DataClass))
        throw EError("Report data class (" + DataClass + ") not registered!");
    TReport Report{NextID("REPORT_ID"), MenuCaption, DataClass, ReportName, {}, IsStatic};
    try {
        ChangeDatabase({}, [&] {
            if (!IsStatic)
                Report.ObjectID =
                    CreateReportRight(raReportCatalogue, "Таворин - Справка: " + ReportName, {});
            const int Place = GetQueryValue(R"(
                SELECT COUNT(*)
                FROM REPORT
                WHERE IS_STATIC = 'F' AND PARENT_MENU_ITEM_NAME IS NOT DISTINCT
                    FROM CAST(:PARENT AS VARCHAR(200)))",
                                            {{"PARENT", ParentName}})
                                  .toInt();
            ExecSQL(R"(
                INSERT INTO REPORT (ID, SORT_NO, MENU_ITEM_NAME, PARENT_MENU_ITEM_NAME, DATACLASS,
                    REPORT_NAME, OBJECT_ID, IS_STATIC, IS_MODIFIED, TEMPLATE)
                VALUES (:ID, :SORT_NO, :MENU_ITEM_NAME, :PARENT, :DATACLASS, :REPORT_NAME, :RIGHT,
                    :IS_STATIC, 'F', :TEMPLATE))",
                    {{"ID", Report.ID},
                     {"SORT_NO", Place},
                     {"MENU_ITEM_NAME", MenuCaption},
                     {"PARENT", ParentName},
                     {"DATACLASS", DataClass},
                     {"REPORT_NAME", ReportName},
                     {"RIGHT", Report.ObjectID},
                     {"IS_STATIC", IsStatic ? "T" : "F"},
                     {"TEMPLATE", Template ? QVariant(*Template) : QVariant()}});
        });
    } catch (const EDatabaseError& Error) {
        if (Error.IsDoubleKey())
            throw EError("Едно от двете: \"Наименование в БД\" или \"Наименование в менюто\" не е уникално!");
        throw;
    }
    FReports.push_back(Report);
    std::exception_ptr Failure;
    bool IsGivenUp = false; // at the dialog of its parameters
    try {
        if (IsExternal)
            DesignOutside(ReportCount() - 1, {});
        else
            DesignReport(Template.has_value(), MenuCaption, ReportName, DataClass);
    } catch (const EAbort&) {
        Failure = std::current_exception();
        IsGivenUp = true;
    } catch (...) {
        Failure = std::current_exception();
    }
    if (const int Position = IndexOfReportID(Report.ID);
        Position >= 0 && (IsGivenUp || !HasTemplate(Report.ID)))
        Remove(Position);
    ReportsChanged();
    if (Failure)
        std::rethrow_exception(Failure);
}

void TReportController::DemandImport(const QString& DataClass, const QString& ReportName) const
{
    DemandDataClass(DataClass);
    if (const int Replaced = IndexOfReportName(ReportName); Replaced >= 0)
        Allowed(Replaced);
}

void TReportController::DeleteReport(int Position)
{
    Allowed(Position);
    Remove(Position);
    ReportsChanged();
}

void TReportController::Remove(int Position)
{
    const TReport Report = GetReport(Position);
    ChangeDatabase({}, [&] {
        if (!Report.ObjectID.isNull()) {
            ExecSQL("DELETE FROM LICENCE WHERE OBJECT_ID = :ID", {{"ID", Report.ObjectID}});
            ExecSQL("DELETE FROM OBJECT WHERE ID = :ID", {{"ID", Report.ObjectID}});
        }
        ExecSQL(
            R"(
            UPDATE REPORT R
            SET SORT_NO = SORT_NO - 1
            WHERE IS_STATIC <> 'T' AND DATACLASS IS NOT NULL
                AND EXISTS (SELECT 1 FROM REPORT D WHERE D.ID = :ID AND D.SORT_NO < R.SORT_NO
                AND COALESCE(D.PARENT_MENU_ITEM_NAME, '') = COALESCE(R.PARENT_MENU_ITEM_NAME, '')))",
            {{"ID", Report.ID}});
        ExecSQL("DELETE FROM REPORT WHERE ID = :ID", {{"ID", Report.ID}});
    });
    FReports.erase(FReports.begin() + Position);
}
