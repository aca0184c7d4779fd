#include "Bench/under-fire/Staff.h"

#include "Bench/under-fire/Goods.h"
#include "Platform/files/Files.h"
#include "Tests/Folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QThread>

#include <csignal>

namespace {

constexpr int LongestSilenceMs = 100'000;

} // namespace

TStaff::TStaff(int Tills) : FServer(BuildPath("sample.fdb"))
{
    Start(Hire(EJob::StockUp));
    GoHome();
    Stations.clear();
    for (int Till = 0; Till < Tills; ++Till) {
        TStation& Station = Hire(EJob::Till);
        Station.Orders.Till = Till;
        Station.Orders.Next = Till + 1;
        Station.Orders.Step = Tills;
        Station.Register.emplace(Till, Station.Orders.Folder);
        Station.Process.setEnvironment(QProcess::systemEnvironment() << "COM1=" + Station.Register->Port());
        FTillFolders += Station.Orders.Folder;
        FPeers.Chain.Look([&](TSimulatedChain& Chain) { Chain.Cards[CardOf(Till)] = {true, PointsAtFirst}; });
    }
    for (const EJob Job : {EJob::Receiving, EJob::WriteOffs, EJob::Reports, EJob::Ordering, EJob::FundLists})
        Hire(Job);
    FDatabase.Connect(FServer.Path(), "SYSDBA", TTestServer::Password);
}

TStation& TStaff::Hire(EJob Job)
{
    const QString Folder = FFolder.filePath(QString::number(Stations.size()));
    QDir().mkpath(Folder);
    TStation& Station = Stations.emplace_back();
    Station.Orders = {.Job = Job,
                      .Database = FServer.Path(),
                      .Folder = Folder,
                      .Gateway = FPeers.Gateway.Port(),
                      .Chain = FPeers.Chain.Port(),
                      .Supplier = FPeers.Supplier.Port()};
    return Station;
}

void TStaff::Start(TStation& Station)
{
    Station.IsRunning = true;
    Station.HasLostServer = Station.IsExcused = false;
    Station.Silence.start();
    Station.Process.start(QCoreApplication::applicationFilePath(),
                          QStringList("--workstation") + Station.Orders.Words());
}

void TStaff::WorkUntil(const std::function<bool()>& IsOver)
{
    for (; Faults.isEmpty() && !IsOver(); QThread::msleep(2))
        for (TStation& Station : Stations) {
            QCoreApplication::processEvents();
            if (Station.IsRunning && Faults.isEmpty())
                Attend(Station);
        }
}

void TStaff::Attend(TStation& Station)
{
    const bool HasEnded = Station.Process.state() == QProcess::NotRunning;
    while (Station.Process.canReadLine()) {
        const QString Line = QString::fromUtf8(Station.Process.readLine()).trimmed();
        Station.Silence.start();
        Hear(Station, Line.section(' ', 0, 0), Line.section(' ', 1));
    }
    PassErrorsOn(Station);
    if (HasEnded)
        Ended(Station);
    else if (Station.Silence.hasExpired(LongestSilenceMs))
        Blame(Station, "hangs");
    else if (FSinceLastSale.isValid() && FSinceLastSale.hasExpired(LongestSilenceMs))
        Faults += "nobody can sell any more";
}

// Passes the process's errors on as they come. An exit code would come too late, since the process may be
// killed while it still writes about a fault.
void TStaff::PassErrorsOn(TStation& Station)
{
    const QByteArray Errors = Station.Process.readAllStandardError();
    fputs(Errors.constData(), stderr);
    if (Errors.contains("Sanitizer") || Errors.contains("runtime error:")) {
        Station.Process.waitForFinished();
        fputs(Station.Process.readAllStandardError().constData(), stderr);
        Blame(Station, "is stopped by a sanitizer");
    }
}

void TStaff::Hear(TStation& Station, const QString& Word, const QString& What)
{
    TOrders& Orders = Station.Orders;
    if (Word == "ends") // the program has found its server again without a restart
        Station.HasLostServer = false;
    if (Word == "begins") {
        Orders.Last = What.toInt();
        Orders.Next = Orders.Last + Orders.Step;
    } else if (Word == "ends" && Station.IsTill()) {
        // A receipt without a stored mark is settled before the next sale, so all earlier ones are finished.
        for (int Before = Orders.Last - Orders.Step; Before > 0; Before -= Orders.Step)
            Testimony.FinishedCustomers += Before;
    } else if (Word == "ends") {
        ++Notes[Orders.Job == EJob::Receiving   ? "deliveries"
                : Orders.Job == EJob::Reports   ? "reports"
                : Orders.Job == EJob::Ordering  ? "orders"
                : Orders.Job == EJob::FundLists ? "lists of the fund"
                                                : "write-offs"];
    } else if (Word == "saves" && OnSaving) {
        OnSaving(Station);
    } else if (Word == "took") {
        SaveTimes += What.toDouble();
        FSinceLastSale.start();
    } else if (Word == "stored") {
        (Station.IsTill() ? Testimony.ConfirmedSales : Testimony.ConfirmedDeliveries) += What.toInt();
    } else if (Word == "notes") {
        ++Notes[What];
    } else if (Word == "sees" && OnDown && What.contains("Друга работна станция")) {
        // The server may keep the locks of a killed workstation for a while, and all others wait for them.
        ++Notes["after a kill: " + What];
        for (TStation& Each : Stations)
            Each.IsExcused = true;
    } else if (Word == "sees" && Station.IsExcused) {
        ++Notes["after a kill: " + What];
    } else if (Word == "sees") {
        Blame(Station, "sees " + What);
    }
}

void TStaff::Ended(TStation& Station)
{
    Station.IsRunning = false;
    const int Code = Station.Process.exitCode();
    const bool HasCrashed = Station.Process.exitStatus() == QProcess::CrashExit;
    const bool WasKilled = HasCrashed && Code == SIGKILL && Station.Orders.IsDoomed;
    if (!HasCrashed && Code == 0) {
        if (Station.IsTill() && !Station.IsExcused && Station.Orders.Last > 0)
            Testimony.FinishedCustomers += Station.Orders.Last;
    } else if (OnDown && (WasKilled || (!HasCrashed && Station.IsExcused))) {
        OnDown(Station, WasKilled);
    } else {
        Blame(Station,
              QString(HasCrashed ? "has crashed with signal %1" : "has ended with code %1").arg(Code));
    }
}

void TStaff::Blame(const TStation& Station, const QString& Fault)
{
    Faults += QString("workstation %1, at its number %2, %3")
                  .arg(QDir(Station.Orders.Folder).dirName())
                  .arg(Station.Orders.Last)
                  .arg(Fault);
}

void TStaff::GoHome()
{
    WriteFile(FFolder.filePath(ClosingTimeFile), [](QIODevice&) {});
    WorkUntil([this] { return std::ranges::none_of(Stations, &TStation::IsRunning); });
    QFile::remove(FFolder.filePath(ClosingTimeFile));
}

void TStaff::KillAndStartServer()
{
    FServer.Kill();
    for (TStation& Station : Stations)
        Station.HasLostServer = Station.IsExcused = true;
    FDatabase.Disconnect();
    FServer.Start();
    FDatabase.Connect(FServer.Path(), "SYSDBA", TTestServer::Password);
}

void TStaff::CheckBooks()
{
    Faults += Audit(FDatabase, FTillFolders, Testimony, FPeers);
    ++Notes["audits"];
}

QString TStaff::KeepEvidence()
{
    FServer.Kill();
    QFile::copy(FServer.File(), FFolder.filePath("TAVORIN.GDB"));
    FFolder.setAutoRemove(false);
    return FFolder.path();
}

QString TStaff::StateOfLastSale(const TStation& Till)
{
    return StateOfSale(FDatabase, Till.Orders.Folder, Till.Orders.Last);
}
