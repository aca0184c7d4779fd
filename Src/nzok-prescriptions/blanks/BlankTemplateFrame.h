#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/forms/FormPart.h"
#include "Src/nzok-prescriptions/blanks/NZOKBlanks.h"

// One template in the settings. Its buttons for reports change the catalogue at once, even if the user then
// cancels the window.
class TNZOKBlanksItemConfigFrameGeneralOptions : public TFormPart {
    Q_OBJECT
    CONTROL(TDVText, edBlankDisplayName);
    CONTROL(TDVText, edSheetCount);
    CONTROL(QComboBox, cbBlankReportName);
    ACTION(acNewReport, "Нова справка", "");
    ACTION(acEditReport, "Редакция", "");
    ACTION(acLoadFromFile, "Зареди...", "");
    ACTION(acSaveToFile, "Запази...", "");
    ACTION(acRemoveBlank, "Изтрий", "");

public:
    explicit TNZOKBlanksItemConfigFrameGeneralOptions(const TNZOKBlankItem& Template);

    std::function<bool(const QString& Name)> IsNameTaken; // whether another template has that name
    std::function<void()> OnRemove;

    TNZOKBlankItem Template() const;
    void Check() const; // raises what is wrong, and sets the focus on it

private:
    void acNewReportExecute();
    void acEditReportExecute();
    void acLoadFromFileExecute();
    void acSaveToFileExecute();
    void acRemoveBlankExecute();

    void Show(const TNZOKBlankItem& Template);
    void ShowReports(const QString& Chosen);
    bool HasReport() const { return cbBlankReportName->currentIndex() > 0; }
    void CheckName() const;
};
