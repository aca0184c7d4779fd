#pragma once

#include "Library/files/Folders.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/ListForm.h"

#include <QTemporaryDir>

// The documents of one customer. An opened one lies in a folder
// that only this user can read, until the window closes.
class TCustomerFilesForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrFiles,
            {
                {"NAME", "Име", 34},
                {"DESCRIPTION", "Описание", 36},
                {"FILE_SIZE", "Размер", 10, Aligned(Qt::AlignRight), Sorted(false)},
                {"UPLOAD_DATE", "Качен на", 17, "dd.mm.yyyy hh:nn"},
            });
    ACTION(acDownloadFile, "&Свали Файл", "");

public:
    TCustomerFilesForm(const QString& CustomerName, int CustomerID, QWidget* Owner);

private:
    int EditRecord(int ID) override; // opens a stored document
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override
    {
        return "Сигурни ли сте, че желаете да изтриете този документ?";
    }
    void OpenFile(int ID);
    void acDownloadFileExecute();

    const int FCustomerID;
    QTemporaryDir FCopies{GetTempFolder() + "tavorin-documents-XXXXXX"};
    int FOpened = 0;
};

// Windows keeps a document that another program still shows when the window closes. Those of earlier days go
// when the program starts.
void RemoveOpenedDocuments();
