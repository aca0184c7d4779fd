#pragma once

#include <QStringList>

#include <functional>
#include <memory>

class QTemporaryDir;
class TForm;

// What the owner and the administrator do, for whoever opens it.

TForm* NewExpensesForm();
TForm* NewExpenseTypesForm();
TForm* NewCashBookForm();

// Only for who passes that check.
TForm* NewSQLEditorForm(const std::function<bool()>& IsAdministrator);

// In the companion program where that is installed, otherwise in a window of our own.
void EditUsers();

// At the program's end, when the days of the local settings have passed. The five newest are kept.
void AutoBackupDatabase();

// A backup that shall take the database's place; without a right to that, only of one that is damaged or
// gone.
struct TRestore {
    QString BackupFile = {};
    bool MayReplaceWhole = true;
    std::shared_ptr<QTemporaryDir> Unpacked = {}; // where it lies, if it came in an archive
};
// Asks for a backup, and has the present database saved first. Without a file when the user gave up.
TRestore PrepareRestore();
// For a program that is not connected. When it raises, the database is as it was.
void RestoreDatabase(const TRestore& Restore);

// Deletes all documents, and then what else the user chooses.
void ClearDatabase();

// Companion programs, which lie beside this one where they are installed.
void StartChainOrderClient();
void StartAdministrationServer();
void StopAdministrationServer();
void StartStockPriceChanger();
void StartUpdateFilesComparer();
void StartMicroinvestExport();
void StartBusinessNavigatorExport();
void StartWorkFlowExport();
void StartAJURExport();

// The order client of the pharmacy's own warehouse.
bool HasOwnWarehouse();
void StartWarehouseOrder();
void ShowWarehouseOrderStatus();
void CheckWarehouseDeliveries();

// Offers files that have come from a supplier for automatic delivery.
inline std::function<void(int SupplierID, const QStringList& Names, const QString& Folder)>
    OfferDeliveryFiles;
