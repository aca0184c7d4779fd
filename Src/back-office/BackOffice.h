#pragma once

#include <QStringList>

#include <functional>
#include <memory>

class QTemporaryDir;
class TForm;

// What the owner and the administrator do, for the menus that open it.

TForm* NewExpensesForm();
TForm* NewExpenseTypesForm();
TForm* NewCashBookForm();

// Opens only for users who pass the check.
TForm* NewSQLEditorForm(const std::function<bool()>& IsAdministrator);

// Opens the companion program for users where that is installed, otherwise a window of our own.
void EditUsers();

// Called at the program's end: makes a backup when as many days have passed as the local settings say, and
// keeps the five newest.
void AutoBackupDatabase();

// A backup that shall take the database's place. Without a right to that, it may replace only a database that
// is damaged or gone.
struct TRestore {
    QString BackupFile = {};
    bool MayReplaceWhole = true;
    bool IsUpgrade = false;                       // nothing that was stored since the backup may get lost
    std::shared_ptr<QTemporaryDir> Unpacked = {}; // the backup's folder, if it came in an archive
};
// Asks for a backup, and has the present database saved first. BackupFile is empty when the user gave up.
TRestore PrepareRestore();
// Call it while the program is not connected. When it raises, the database is as it was.
void RestoreDatabase(const TRestore& Restore);
// Offers to bring the database to this version, when the program was installed over that of an older one. If
// the user agrees, the program is not connected afterwards.
void OfferUpgrade();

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
