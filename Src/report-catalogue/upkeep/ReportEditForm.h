#pragma once

#include "Src/shared-ui/lists/ListForm.h"

class TNewReportDialog;

// The catalogue of reports: they are added, designed, copied and deleted here, and travel as files. Under
// Ordinance N-18 they are only looked at and loaded, until the administrator's password is given.
class TReportEditForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrReports,
            {
                {"PARENT_MENU_ITEM_NAME", "Група", 22, Hidden()},
                {"MENU_ITEM_NAME", "Наименование в менюто", 44},
                {"DATACLASS", "Източник на данни", 34},
                {"REPORT_NAME", "Наименование в базата", 44},
            });
    ACTION(acPreview, "&На екран", "");
    ACTION(acSaveToFile, "Запис във файл", "");
    ACTION(acLoadFromFile, "Зареждане от файл", "");
    ACTION(acCopy, "Копирай справката", "");
    ACTION(acTransfer, "&Експорт/Импорт", "");
    ACTION(acGridReports, "&Табл. справки", "");
    ACTION(acDeveloperMode, "Режим за разработчици", "Ctrl+Shift+Alt+S");
    ACTION(acShowStatic, "Също и бланките на документите", "Ctrl+Alt+Ins");

public:
    TReportEditForm();

private:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override;
    void OpenRow() override { (FEditingAllowed ? acEdit : acPreview)->Execute(); }

    void acPreviewExecute();
    void acSaveToFileExecute();
    void acLoadFromFileExecute();
    void acCopyExecute();
    void acTransferExecute();
    void acGridReportsExecute();
    void acDeveloperModeExecute();
    void acShowStaticExecute();

    int Add(TNewReportDialog& Dialog, const std::optional<QByteArray>& Template);
    int CurrentID() const { return Records()["ID"].AsInteger(); }
    QString CurrentName() const { return Records()["REPORT_NAME"].AsString(); }

    bool FEditingAllowed;
};
