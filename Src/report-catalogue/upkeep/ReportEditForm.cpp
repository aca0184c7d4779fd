#include "Src/report-catalogue/upkeep/ReportEditForm.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/fiscal/users/AdminPassword.h"
#include "Src/nzok-prescriptions/blanks/NZOKBlanks.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/GridReports.h"
#include "Src/reports/catalogue/NewReportDialog.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/catalogue/ReportsMenu.h"
#include "Src/reports/catalogue/ReportTransfer.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"


namespace {

const QStringList ReportFiles{"Файлове със справки (*.RDX *.rdx)", "Всички (*)"};

// Another workstation may have added the report since the catalogue was read.
int PositionOf(int ID)
{
    if (ReportController->IndexOfReportID(ID) < 0)
        ReportController->LoadReports();
    ReportController->Context = nullptr;
    return ReportController->IndexOfReportID(ID);
}

void DemandRunnable(const QString& ReportName)
{
    if (const QString Why = WhyReportIsMissing(ReportName); !Why.isEmpty())
        throw EError(Why);
}

} // namespace

TForm* NewReportEditForm()
{
    return new TReportEditForm;
}

TReportEditForm::TReportEditForm()
    : TListForm(N18Mode ? "Преглед на справките" : "Редакция на справки"), FEditingAllowed(!N18Mode)
{
    acAdd->OnUpdate = [this] { acAdd->setEnabled(FEditingAllowed); };
    for (TAction* Action : {acEdit, acDelete, acSaveToFile, acCopy})
        Action->OnUpdate = [this, Action] { Action->setEnabled(FEditingAllowed && !Records().IsEmpty()); };
    for (TAction* Action : {acTransfer, acGridReports})
        Action->OnUpdate = [Action] { Action->setEnabled(true); };
    ListParams = {{"WITH_STATIC", "F"}};
    List(dgrReports,
         R"(SELECT ID, PARENT_MENU_ITEM_NAME, MENU_ITEM_NAME, DATACLASS, REPORT_NAME
            FROM REPORT
            WHERE DATACLASS IS NOT NULL AND IS_STATIC IN ('F', :WITH_STATIC))",
         "REPORT_NAME", {acPreview, acTransfer, acGridReports});
    dgrReports->addActions({acAdd, acEdit, acDelete, acPreview, acSaveToFile, acLoadFromFile, acCopy});
    dgrReports->setContextMenuPolicy(Qt::ActionsContextMenu);
}

int TReportEditForm::Add(TNewReportDialog& Dialog, const std::optional<QByteArray>& Template)
{
    if (!Dialog.Execute())
        return 0;
    const QString Name = Dialog.edReportName().trimmed();
    ReportController->Context = nullptr;
    ReportController->AddReport(Dialog.ParentMenu(), Dialog.edMenuName().trimmed(), Template, false, Name,
                                Dialog.DataClass());
    return ReportController->GetReportID(Name);
}

int TReportEditForm::EditRecord(int ID)
{
    if (ID < 0) {
        TNewReportDialog Dialog;
        return Add(Dialog, {});
    }
    const int Position = PositionOf(ID);
    DemandRunnable(CurrentName());
    ReportController->EditReport(Position);
    return ID;
}

QString TReportEditForm::DeleteQuestion() const
{
    return "Сигурни ли сте, че желаете да изтриете посочената справка";
}

void TReportEditForm::DeleteRecord(int ID)
{
    if (TNZOKBlanksList::IsReportUsed(CurrentName()) &&
        !ConfirmWithCare("Съществува шаблон за печат на бланки по НЗОК, който използва тази справка!\r"
                         "Сигурни ли сте, че желаете да изтриете справката?\r\r"
                         "Ако го направите, няма да можете да печатите бланки по НЗОК с този шаблон!\r"
                         "Ако желаете да изтриете шаблона, моля, кликнете на:\r"
                         "НАСТРОЙКИ --> ОБЩИ НАСТРОЙКИ -> ПРОДАЖБИ --> БЛАНКИ ПО НЗОК"))
        return;
    ReportController->DeleteReport(PositionOf(ID));
}

void TReportEditForm::acPreviewExecute()
{
    const int Position = PositionOf(CurrentID());
    DemandRunnable(CurrentName());
    ReportController->PreviewReport(Position, true);
}

void TReportEditForm::acSaveToFileExecute()
{
    const QString Path =
        AskSaveFile("Запис на дефиниция на справка във файл...",
                    ReportsFolder() + '/' + SafeFileName(CurrentName()) + ".RDX", ReportFiles);
    if (!Path.isEmpty())
        ExportReportToFile(CurrentID(), Path);
}

void TReportEditForm::acLoadFromFileExecute()
{
    const QStringList Paths =
        AskOpenFiles("Зареждане на справки от файлове...", ReportsFolder(), ReportFiles);
    if (Paths.isEmpty())
        return;
    ImportReportFiles(Paths);
    Records().Refresh();
}

void TReportEditForm::acCopyExecute()
{
    DemandRunnable(CurrentName());
    TNewReportDialog Dialog(Records()["DATACLASS"].AsString(), Records()["PARENT_MENU_ITEM_NAME"].AsString());
    const QVariant Template =
        GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE ID = :ID", {{"ID", CurrentID()}});
    ShowRecord(Add(Dialog, Template.toByteArray()));
}

void TReportEditForm::acTransferExecute()
{
    OfferAtButton(*acTransfer, {acSaveToFile, acLoadFromFile, acCopy});
}

void TReportEditForm::acGridReportsExecute()
{
    EditGridReports();
    ReportController->LoadReports();
}

void TReportEditForm::acDeveloperModeExecute()
{
    FEditingAllowed = FEditingAllowed || CheckAdminPassword();
}

void TReportEditForm::acShowStaticExecute()
{
    Records().SetParam("WITH_STATIC", Records().Param("WITH_STATIC") == "F" ? "T" : "F");
    Records().Refresh();
}
