#include "Src/orders/distributor/DeliveryFilesForm.h"

#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/supplier-files/AutomaticDelivery.h"
#include "Src/deliveries/supplier-files/DeliveryFile.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QDir>

TAutoDeliveryCheckDialogForm::TAutoDeliveryCheckDialogForm(int SupplierID, const QStringList& Names,
                                                           const QString& Folder)
    : TGridForm("Получени файлове за автоматично завеждане"),
      FSupplierID(SupplierID),
      FFolder(Folder.isEmpty() ? TAppOptions::OrdersFolder() : Folder),
      FFiles({{"INVOICE_NO", TFieldType::String},
              {"TYPE", TFieldType::Integer},
              {"FILE_NAME", TFieldType::String},
              {"FILE_TYPE", TFieldType::String}})
{
    setObjectName("AutoDeliveryCheckDialogForm");
    Lay({{dgrFiles}, {acImport, acDelete, acClose}});
    FFiles.Open();
    dgrFiles->SetDataSet(&FFiles);
    ServeGrid(dgrFiles);
    for (const QString& Name : Names)
        if (const auto File = DescribeDeliveryFile(QDir(FFolder).filePath(Name)))
            FFiles.AppendRow({File->InvoiceNo, StoreID(File->Kind), Name,
                              File->Format == EDeliveryFormat::Xml ? "avd" : ""});
        else // files that are no delivery are listed, too, or they would be announced for ever
            FFiles.AppendRow({"без номер", {}, Name, ""});
    FFiles.First();
    EnableWhen({acImport, acDelete}, [this] { return !FFiles.IsEmpty(); });
    FitToColumns();
    FormStore.RestorePlacement();
}

QString TAutoDeliveryCheckDialogForm::CurrentPath() const
{
    return QDir(FFolder).filePath(FFiles.Current()["FILE_NAME"].toString());
}

void TAutoDeliveryCheckDialogForm::acImportExecute()
{
    const auto File = DescribeDeliveryFile(CurrentPath());
    if (!File)
        throw EError(InvalidDeliveryFile);
    if (ImportDeliveryFile(*File, FSupplierID))
        FFiles.Delete();
}

void TAutoDeliveryCheckDialogForm::acDeleteExecute()
{
    if (!ConfirmWithCare(QString("Сигурни ли сте, че желаете да изтриете фактура с номер %1?")
                             .arg(FFiles["INVOICE_NO"].AsString())))
        return;
    QFile File(CurrentPath());
    if (!File.remove())
        throw EError("Файлът не може да бъде изтрит: " + File.errorString());
    FFiles.Delete();
}

void OfferReceivedFiles(int SupplierID, const QStringList& Names, const QString& Folder)
{
    TAutoDeliveryCheckDialogForm(SupplierID, Names, Folder).ShowModal();
}
