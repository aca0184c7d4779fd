#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/db/Query.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/verification/windows/PackStatus.h"

#include <QLabel>
#include <QStackedWidget>

// The packages that have been imported from other pharmacies of the chain, and on its second page the files
// of one of them, which are received one by one.
class TImportCentralDataForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, panNav);
    CONTROL(QStackedWidget, Pages);
    CONTROL(TGrid, dgrImports,
            {
                {"FILE_NAME", "Име на файл", 50},
                {"IMPORT_DATE", "Дата на импортиране", 22, "dd.mm.yyyy hh:nn"},
            });
    CONTROL(TGrid, dgrFiles,
            {
                {"IS_IMPORTED", "Състояние", 9,
                 Pictures({{"F", PackStatusIcon(bsWaiting)}, {"T", PackStatusIcon(bsPassed)}})},
                {"FILE_NAME", "Име на файл", 18},
                {"DEL_TYPE", "Тип", 20},
                {"DOCUMENT_NO", "Доставка номер", 15},
                {"QUANTITY_COR_COUNT", "Корекции", 10},
            });
    ACTION(acImportFile, "&Добави", "F5");
    ACTION(acViewImportData, "&Преглед", "");
    ACTION(acDeleteImportData, "&Изтрий", "F8");
    ACTION(acProcessFileData, "&Импортирай", "");
    ACTION(acGetQuantityCor, "&Корекции", "");
    ACTION(acImportArticleGroups, "&Групи", "");
    ACTION(acImportProducers, "&Производители", "");
    ACTION(acDeleteDeliveryData, "", "Ctrl+Shift+Alt+F8");
    ACTION(acBackToImport, "Импорт ...", "");
    ACTION(acNavBackOrClose, "&Затвори", "Esc");

public:
    explicit TImportCentralDataForm(QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override; // Enter does what a double click does

private:
    bool ShowsFiles() const { return FImportID > 0; }
    void ShowPage(int ImportID); // shows the files of an import; -1 for the list of imports
    void LoadFiles();
    void ExportCorrections(const QString& FileName, bool OfAllFiles);

    void acImportFileExecute();
    void acViewImportDataExecute();
    void acDeleteImportDataExecute();
    void acProcessFileDataExecute();
    void acGetQuantityCorExecute();
    void acImportArticleGroupsExecute();
    void acImportProducersExecute();
    void acDeleteDeliveryDataExecute();
    void acBackToImportExecute() { ShowPage(-1); }
    void acNavBackOrCloseExecute();

    std::unique_ptr<TQuery> FImports;
    TMemTable FFiles;
    int FImportID = -1;
};

void ShowImportCentralDataForm();
