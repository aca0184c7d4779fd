#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

// The suppliers' files that lie in a folder, to be received one by one.
class TAutomaticDeliveryForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrFiles,
            {
                {"INVOICE_NO", "Фактура No", 20},
                {"TYPE", "Тип", 20, PickList({{1, "Свободна продажба"}, {2, "НЗОК"}})},
                {"FILE_NAME", "Файл", 60},
            });
    ACTION(acImport, "Прочитане", "Ctrl+Return");
    ACTION(acRefresh, "Препро&читане на носителя", "Ctrl+F5");
    ACTION(acFromHard, "От &твърд диск...", "");
    ACTION(acFromFloppy, "От дискета", "");
    ACTION(acEnableActions, "", "Ctrl+Shift+Alt+S");
    ACTION(acImportCentralData, "Импортиране", "Ctrl+Shift+Alt+F7");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TAutomaticDeliveryForm(QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acImport->Execute(); }
    bool CloseQuery(int& Result) override { return !FIsImporting && TGridForm::CloseQuery(Result); }

private:
    void SetFolder(const QString& Folder);
    void acImportExecute();
    void acRefreshExecute() { SetFolder(FFolder); }
    void acFromHardExecute();
    void acFromFloppyExecute() { SetFolder("A:\\"); }
    void acEnableActionsExecute() { acFromFloppy->SetSuspended(false); }
    void acImportCentralDataExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TMemTable FFiles;
    QString FFolder;
    int FLastSupplierID = -1;
    bool FIsImporting = false;
};
