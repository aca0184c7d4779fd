#include "Src/nzok-prescriptions/blanks/BlankTemplateFrame.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/reports/catalogue/NewReportDialog.h"
#include "Src/reports/catalogue/ReportController.h"

namespace {

const QString BlanksDataClass = "Бланки";
const QString TemplateFileTitle = "Файл за импорт на бланка по НЗОК";
const QStringList TemplateFiles = {"Файлове с данни за бланки по НЗОК (*.anb)"};
constexpr int LongestTemplateName = 150;

[[noreturn]] void RefuseAt(QWidget* Control, const QString& Why)
{
    Control->setFocus();
    throw EError(Why);
}

class TNewBlankReportDialog : public TNewReportDialog {
public:
    TNewBlankReportDialog() : TNewReportDialog(BlanksDataClass) {}

private:
    void InitForm() override
    {
        TNewReportDialog::InitForm();
        cbxParentMenu.Control()->setEnabled(false);
    }
};

} // namespace

TNZOKBlanksItemConfigFrameGeneralOptions::TNZOKBlanksItemConfigFrameGeneralOptions(
    const TNZOKBlankItem& Template)
{
    acNewReport->setToolTip("Нова справка за печат на бланки");
    acEditReport->setToolTip("Редакция за бланката");
    acLoadFromFile->setToolTip("Зареди шаблон на бланка");
    acSaveToFile->setToolTip("Запази шаблона на бланката");
    acRemoveBlank->setToolTip("Изтрий бланката");
    acNewReport->Right = acEditReport->Right = raEditReports;
    acEditReport->OnUpdate = [this] { acEditReport->setEnabled(HasReport()); };
    acSaveToFile->OnUpdate = [this] {
        acSaveToFile->setEnabled(HasReport() && !edBlankDisplayName->text().trimmed().isEmpty());
    };

    edBlankDisplayName->setMaxLength(LongestTemplateName);
    edSheetCount->setFixedWidth(6 * fontMetrics().averageCharWidth());
    edSheetCount->setEnabled(AppOptions->PrescriptionPrinterType() !=
                             0); // matrix printers print all sheets at once
    cbBlankReportName->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    Show(Template);
    edBlankDisplayName->OnValueChanged = [this](const QVariant&, const QVariant&) {
        edBlankDisplayName->setText(edBlankDisplayName->text().trimmed());
        CheckName();
    };
    edSheetCount->OnValueChanged = [this](const QVariant& Old, const QVariant& New) {
        if (New.toInt() > 0)
            return;
        edSheetCount->setText(Old.toString());
        RefuseAt(edSheetCount, "Невалиден брой страници за бланката по НЗОК!");
    };

    Lay({{Group({}, {{"Наименование:", edBlankDisplayName, "Брой листа:", edSheetCount},
                     {"Име на справка:", cbBlankReportName},
                     {acNewReport, acEditReport, acLoadFromFile, acSaveToFile, acRemoveBlank}})}});
    setFocusProxy(edBlankDisplayName);
}

void TNZOKBlanksItemConfigFrameGeneralOptions::Show(const TNZOKBlankItem& Template)
{
    edBlankDisplayName->setText(Template.DisplayName);
    edSheetCount->setText(QString::number(Template.SheetsCount));
    ShowReports(Template.ExecuteReportName);
}

// Lists the reports that print blanks, and chooses the given one, if it is among them.
void TNZOKBlanksItemConfigFrameGeneralOptions::ShowReports(const QString& Chosen)
{
    const QStringList Names =
        FillStringsFromQuery("SELECT REPORT_NAME FROM REPORT WHERE DATACLASS = :CLASS ORDER BY ID",
                             "REPORT_NAME", {{"CLASS", BlanksDataClass}});
    cbBlankReportName->clear();
    cbBlankReportName->addItem("Изберете справка");
    cbBlankReportName->addItems(Names);
    cbBlankReportName->setCurrentIndex(int(Names.indexOf(Chosen)) + 1);
}

TNZOKBlankItem TNZOKBlanksItemConfigFrameGeneralOptions::Template() const
{
    return {edBlankDisplayName->text().trimmed(), edSheetCount->text().toInt(),
            HasReport() ? cbBlankReportName->currentText() : QString()};
}

void TNZOKBlanksItemConfigFrameGeneralOptions::CheckName() const
{
    const QString Name = Template().DisplayName;
    if (!Name.isEmpty() && IsNameTaken(Name))
        RefuseAt(edBlankDisplayName, "Вече съществува шаблон със същото наименование!");
}

void TNZOKBlanksItemConfigFrameGeneralOptions::Check() const
{
    if (Template().DisplayName.isEmpty())
        RefuseAt(edBlankDisplayName, "Не е въведено наименование на бланката по НЗОК!");
    CheckName(); // a template from a file has a name that was never typed
    if (!HasReport())
        RefuseAt(cbBlankReportName, "Не е въведено име на справката!");
}

void TNZOKBlanksItemConfigFrameGeneralOptions::acNewReportExecute()
{
    TNewBlankReportDialog Dialog;
    if (!Dialog.Execute())
        return;
    const QString Name = Dialog.edReportName().trimmed();
    ReportController->Context = nullptr;
    ReportController->AddReport({}, Dialog.edMenuName().trimmed(), std::nullopt, true, Name, BlanksDataClass);
    ShowReports(Name);
}

void TNZOKBlanksItemConfigFrameGeneralOptions::acEditReportExecute()
{
    ReportController->Context = nullptr;
    ReportController->EditReport(ReportController->IndexOfReportName(Template().ExecuteReportName));
}

void TNZOKBlanksItemConfigFrameGeneralOptions::acLoadFromFileExecute()
{
    const QString FileName = AskOpenFile(TemplateFileTitle, {}, TemplateFiles);
    if (FileName.isEmpty())
        return;
    TNZOKBlankItem Loaded;
    Loaded.LoadFromFile(FileName);
    Show(Loaded);
}

void TNZOKBlanksItemConfigFrameGeneralOptions::acSaveToFileExecute()
{
    const QString FileName =
        AskSaveFile(TemplateFileTitle, SafeFileName(Template().DisplayName) + ".anb", TemplateFiles);
    if (!FileName.isEmpty())
        Template().SaveToFile(FileName.endsWith(".anb", Qt::CaseInsensitive) ? FileName : FileName + ".anb");
}

void TNZOKBlanksItemConfigFrameGeneralOptions::acRemoveBlankExecute()
{
    if (Confirm("Сигурни ли сте, че желаете да изтриете вече създадения шаблон за печат на бланки към НЗОК?"))
        OnRemove();
}
