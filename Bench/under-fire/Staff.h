#pragma once

#include "Bench/under-fire/Audit.h"
#include "Bench/under-fire/Peers.h"
#include "Bench/under-fire/Register.h"
#include "Bench/under-fire/Workstation.h"
#include "Platform/db/Database.h"
#include "Tests/Support/TestServer.h"

#include <QElapsedTimer>

#include <list>

// A workstation through all runs of its program, as this process sees it.
struct TStation {
    TOrders Orders;
    QProcess Process = QProcess();
    std::optional<TRegister> Register = {};
    bool IsRunning = false;
    bool HasLostServer = false; // and has finished nothing since
    bool IsExcused = false;     // in this run its complaints are no faults
    QElapsedTimer Silence = {};

    bool IsTill() const { return Orders.Job == EJob::Till; }
};

// A pharmacy on its own server, with a process for each
// workstation. It reads what they report, and collects the faults.
class TStaff {
public:
    explicit TStaff(int Tills);

    std::list<TStation> Stations; // the tills come first
    TTestimony Testimony;
    QList<double> SaveTimes;  // in milliseconds
    QMap<QString, int> Notes; // events, and how often each happened
    QStringList Faults;

    std::function<void(TStation&)> OnSaving;
    // Called when a program has ended. Without it, a program that ends before closing time is a fault.
    std::function<void(TStation&, bool WasKilled)> OnDown;

    void Start(TStation& Station);
    void WorkUntil(const std::function<bool()>& IsOver); // or until the first fault
    void GoHome();                                       // everybody finishes his work and ends
    void KillAndStartServer();
    void CheckBooks();
    QString
    KeepEvidence(); // stops the server; answers the folder with the database and the workstations' files
    QString StateOfLastSale(const TStation& Till);

private:
    TStation& Hire(EJob Job);
    void Attend(TStation& Station);
    void PassErrorsOn(TStation& Station);
    void Hear(TStation& Station, const QString& Word, const QString& What);
    void Ended(TStation& Station);
    void Blame(const TStation& Station, const QString& Fault);

    TPeers FPeers;
    QTemporaryDir FFolder;
    TTestServer FServer;
    TDatabase FDatabase;
    QStringList FTillFolders;
    QElapsedTimer FSinceLastSale;
};
