#pragma once

#include "Platform/db/Database.h"
#include "Platform/db/DatabaseEvents.h"

// The one connection to the pharmacy's database, with the transaction that stays open for the whole run.
// Everything that writes goes through ChangeDatabase; lists read through this transaction and see what others
// have committed.
class TDM : public QObject {
    Q_OBJECT

public:
    explicit TDM(QObject* Owner = nullptr);
    ~TDM() override;

    TDatabase MainDatabase;
    TTransaction MainTransaction{MainDatabase};
    TDatabaseEvents Events{MainDatabase};

    void Connect(const QString& Path, const QString& User, const QString& Password);
    void CommitRetaining() { MainTransaction.CommitRetaining(); }
    void RollbackRetaining() { MainTransaction.RollbackRetaining(); }
};

// Made by the program's start, after the main window; every subsystem reaches it here.
extern TDM* DM;
