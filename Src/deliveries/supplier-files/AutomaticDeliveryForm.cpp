#include "Src/deliveries/supplier-files/AutomaticDeliveryForm.h"

#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/deliveries/central-data/ImportCentralDataForm.h"
#include "Src/deliveries/supplier-files/AutomaticDelivery.h"
#include "Src/deliveries/supplier-files/DeliveryFile.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QCoreApplication>
#include <QDir>
#include <QScopedValueRollback>

TAutomaticDeliveryForm::TAutomaticDeliveryForm(QWidget* Owner)
    : TGridForm("Автоматично завеждане", Owner),
      FFiles({{"INVOICE_NO", TFieldType::String},
              {"TYPE", TFieldType::Integer},
              {"FILE_NAME", TFieldType::String}}),
      FFolder(QDir::currentPath())
{
    Lay({{dgrFiles}, {acImport, acRefresh, acFromHard, acFromFloppy, acClose}});
    FFiles.Open();
    dgrFiles->SetDataSet(&FFiles);
    dgrFiles->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrFiles->addAction(acImport);
    ServeGrid(dgrFiles);
    EnableWhen({acImport}, [this] { return !FIsImporting && !FFiles.IsEmpty(); });
    EnableWhen({acRefresh, acFromHard, acFromFloppy, acImportCentralData, acClose},
               [this] { return !FIsImporting; });
    acFromFloppy->SetSuspended(true);

    FormStore.OnRestoreSettings = [this](TSettings& R) {
        FFolder = R.Read("LastFolder", FFolder);
        FLastSupplierID = R.Read("LastSupplierID", 76);
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        R.Write("LastFolder", FFolder);
        R.Write("LastSupplierID", FLastSupplierID);
    };
    FormStore.RestorePlacement();
    SetFolder(FFolder);
}

void TAutomaticDeliveryForm::SetFolder(const QString& Folder)
{
    FFolder =
        QDir::toNativeSeparators(QFileInfo(Folder).isDir() ? Folder : QCoreApplication::applicationDirPath());
    setWindowTitle("Автоматично завеждане [" + FFolder + "]");
    setToolTip(FFolder);
    const QVariant Current = FFiles["FILE_NAME"].Value(); // stays, unless it was imported
    FFiles.Clear();
    for (const TDeliveryFile& File : ScanFolder(FFolder))
        FFiles.AppendRow({File.InvoiceNo, StoreID(File.Kind), QDir::toNativeSeparators(File.Path)});
    if (!FFiles.Locate("FILE_NAME", Current))
        FFiles.First();
    dgrFiles->setFocus();
}

void TAutomaticDeliveryForm::acFromHardExecute()
{
    if (const QString Folder = AskFolder("Избери пътя до файла", FFolder); !Folder.isEmpty())
        SetFolder(Folder);
}

void TAutomaticDeliveryForm::acImportCentralDataExecute()
{
    ShowImportCentralDataForm();
}

void TAutomaticDeliveryForm::acImportExecute()
{
    const QScopedValueRollback Importing(FIsImporting, true);
    Guarded([this] {
        const auto File = DescribeDeliveryFile(FFiles["FILE_NAME"].AsString());
        if (!File)
            throw EError(InvalidDeliveryFile);
        int SupplierID = File->IsFromDistributor() ? GetDistributorSupplierID() : -1;
        if (SupplierID < 0 && !SelectSupplier(FLastSupplierID))
            return;
        ImportDeliveryFile(*File, SupplierID < 0 ? FLastSupplierID : SupplierID);
    });
    SetFolder(FFolder);
}
