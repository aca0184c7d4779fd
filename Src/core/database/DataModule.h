#pragma once

#include "Platform/db/Database.h"
#include "Platform/db/DatabaseEvents.h"
#include "Platform/db/DatabaseService.h"
#include "Platform/files/FileAccess.h"

class TGrid;

// The one connection to the pharmacy's database. Its transaction stays
// open for the whole run, sees what others have committed and only reads;
// while ChangeDatabase runs, the unit's own transaction stands in for it.
class TDM : public QObject {
    Q_OBJECT

public:
    explicit TDM(QObject* Owner = nullptr);
    ~TDM() override;

    TDatabase MainDatabase;
    TTransaction MainTransaction{MainDatabase, TTransaction::EWait::ReadOnly};
    TDatabaseEvents Events{MainDatabase};

    void Connect(const QString& Path, const QString& User, const QString& Password);

    void Reconnect(); // after the server or the network was away; raises while it still is

    // The database that the local settings name. When it can't be reached, the user is told where it was
    // looked for, and the answer is false.
    bool ConnectDatabase();

    // Every write of the server goes to the disk at once. Raises when the server refuses.
    void SetForcedWrites();

    // Inside a unit of work the number is drawn with it, and
    // free again if that fails; otherwise it is drawn for good.
    qint64 GetNextInvoiceNo();

    // Asks for a file of any kind that Export.h makes; true when one was written.
    bool ExportGridToFile(const TGrid& Grid);

private:
    void BeginWork();
};

// The server tells what other workstations do through a port of its own.
void ListenToOthers(TDatabaseEvents& Events);

// The server's work on the whole database file, which the
// local settings name as the server's computer sees it.
TDatabaseService DatabaseServices();
QString DatabaseFile();
bool IsDatabaseMissing(); // on this computer, where the local settings expect it

// Rights for files that hold what the database holds, such as patients: only who can read it reads them.
TFileAccess AccessOfDatabase();
std::optional<TFileAccess> AccessOfBackup(const QString& FileName);

// Made by the program's start, after the main window; every subsystem reaches it here.
extern TDM* DM;
