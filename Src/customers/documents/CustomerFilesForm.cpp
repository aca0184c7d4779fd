#include "Src/customers/documents/CustomerFilesForm.h"

#include "Library/files/Deleting.h"
#include "Platform/db/Query.h"
#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/Messages.h"
#include "Src/customers/documents/CustomerFiles.h"
#include "Src/customers/documents/CustomerFilesDialog.h"
#include "Src/customers/documents/OpenDocument.h"

void RemoveOpenedDocuments()
{
    for (const QFileInfo& Folder : FindFiles(GetTempFolder() + "tavorin-documents-*"))
        if (Folder.lastModified().date() < QDate::currentDate())
            DeleteDirectoryTree(Folder.filePath());
}

TCustomerFilesForm::TCustomerFilesForm(const QString& CustomerName, int CustomerID, QWidget* Owner)
    : TListForm("Документи на пациент " + CustomerName, Owner), FCustomerID(CustomerID)
{
    acEdit->setText("Отвори Файл");
    ListParams = {{"CUSTOMER", CustomerID}};
    List(dgrFiles, R"(SELECT ID, NAME, DESCRIPTION, FILE_SIZE, UPLOAD_DATE, FILE_NAME
                      FROM CUSTOMER_FILES
                      WHERE CUSTOMER_ID = :CUSTOMER)",
         "ID", {acDownloadFile});
    dgrFiles->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrFiles->addActions({acAdd, acEdit, acDownloadFile, acDelete});
}

int TCustomerFilesForm::EditRecord(int ID)
{
    if (ID > 0) {
        OpenFile(ID);
        return 0;
    }
    TCustomerFilesDialog Dialog(FCustomerID, this);
    Dialog.ShowModal();
    return Dialog.FileID();
}

void TCustomerFilesForm::DeleteRecord(int ID)
{
    DeleteCustomerFile(ID);
}

void TCustomerFilesForm::OpenFile(int ID)
{
    const QString Name = Records()["FILE_NAME"].AsString();
    if (!IsViewableFile(Name))
        throw EError("Файлове от този вид не се отварят от програмата, защото може да са опасни. "
                     "Ако му имате доверие, запишете го със „Свали Файл“.");
    if (!FCopies.isValid())
        throw EError("Не може да се създаде временна папка: " + FCopies.errorString());
    const QString Kind = QFileInfo(Name).suffix();
    const QString Copy = FCopies.filePath(QString::number(++FOpened) + (Kind.isEmpty() ? "" : "." + Kind));
    SaveCustomerFileAs(ID, Copy);
    OpenDocument(Copy);
}

void TCustomerFilesForm::acDownloadFileExecute()
{
    const QString Path =
        AskSaveFile("Изберете път за запис", SafeFileName(Records()["FILE_NAME"].AsString()));
    if (Path.isEmpty())
        return;
    SaveCustomerFileAs(Records()["ID"].AsInteger(), Path);
    ShowInfo("Файлът бе записан успешно!");
}
