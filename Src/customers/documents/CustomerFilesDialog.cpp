#include "Src/customers/documents/CustomerFilesDialog.h"

#include "Platform/forms/FileDialogs.h"
#include "Src/customers/documents/CustomerFiles.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>
#include <QMouseEvent>

TCustomerFilesDialog::TCustomerFilesDialog(int CustomerID, QWidget* Owner)
    : TTVNForm("Добавяне на нов документ", Owner), FCustomerID(CustomerID)
{
    FormStore.StoredProps = sfpLeft | sfpTop;
    acChooseFile->setToolTip("Изберете файл...");
    lblFile->setMinimumWidth(fontMetrics().averageCharWidth() * 45);
    edName->setMaxLength(100);
    Lay({
        {"Изберете файл:", acChooseFile, lblFile},
        {"", QString("Максималният размер на файл е %1 MB").arg(GeneralOptions->ClientFilesMaxSize())},
        {"Наименование:", edName},
        {"Описание:", memDescription},
        {acConfirm, acCancel},
    });
}

void TCustomerFilesDialog::mouseReleaseEvent(QMouseEvent* Event)
{
    if (childAt(Event->pos()) == lblFile)
        acChooseFile->Execute();
}

void TCustomerFilesDialog::acChooseFileExecute()
{
    const QString Path = AskOpenFile("Изберете файл", FPath);
    if (Path.isEmpty())
        return;
    CheckCustomerFileSize(Path);
    FPath = Path;
    const QString Shown = QDir::toNativeSeparators(Path);
    lblFile->setText(Shown.size() > 40 ? Shown.left(40) + "..." : Shown);
    lblFile->setToolTip(Shown);
    edName->setText(QFileInfo(Path).fileName());
    edName->setFocus();
}

void TCustomerFilesDialog::acConfirmExecute()
{
    if (FPath.isEmpty())
        throw EError("Изберете файл!");
    if (!QFileInfo::exists(FPath))
        throw EError("Избраният файл не съществува!");
    if (edName->text().trimmed().isEmpty()) {
        edName->setFocus();
        throw EError("Наименованието е празно!");
    }
    if (memDescription->toPlainText().size() > 200) {
        memDescription->setFocus();
        throw EError("Описанието може да е най-много 200 знака. Съкратете го.");
    }
    FFileID = AddCustomerFile(FCustomerID, edName->text(), memDescription->toPlainText(), FPath);
    CloseWith(mrOk);
}
