#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

// Delivery files that a supplier has sent, each to be received or thrown away.
class TAutoDeliveryCheckDialogForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrFiles,
            {
                {"INVOICE_NO", "Фактура No", 20},
                {"TYPE", "Тип", 20, PickList({{1, "Свободна продажба"}, {2, "НЗОК"}})},
                {"FILE_NAME", "Файл", 30},
                {"FILE_TYPE", "Вид", 6, Hidden()},
            });
    ACTION(acImport, "Прочитане", "Ctrl+Return");
    ACTION(acDelete, "Изтрий", "F8");
    ACTION(acClose, "&Затвори", "Esc");

public:
    // Without a folder, the files are in the folder of orders.
    TAutoDeliveryCheckDialogForm(int SupplierID, const QStringList& Names, const QString& Folder = {});

protected:
    void OpenRow() override { acImport->Execute(); }

private:
    QString CurrentPath() const;
    void acImportExecute();
    void acDeleteExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const int FSupplierID;
    const QString FFolder;
    TMemTable FFiles;
};

void OfferReceivedFiles(int SupplierID, const QStringList& Names, const QString& Folder);
