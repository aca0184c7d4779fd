// Tills under fire. Real processes on a real server sell from the same lots
// in the sale's window, each with a simulated cash register. Others receive
// goods, write off, run reports, send orders and take over the fund's lists.
//
// In the rush, no sale may be refused for a lock, and 99 of
// 100 saves may take at most ten times as long as one alone.
//
// Under fire, processes are killed: the tills between the first scan and the customer's points, the clerks
// while they store a delivery, send an order or take over a list, and the server under all of them. After
// each kill the database, the registers' journals and the books of the services are compared (Audit.cpp), and
// what was killed is started again.
//
// The exit code is 0 when there was no fault. --help lists the options.

#include "Bench/under-fire/Goods.h"
#include "Bench/under-fire/Staff.h"
#include "Platform/forms/Application.h"
#include "Tests/Folders.h"

#include <QCommandLineParser>
#include <QThread>

namespace {

constexpr int Skipped = 77; // tells ctest that the test was skipped

struct TSizes {
    int Tills, PauseMs, RushMs, Kills, ServerKills;
    double WaitRatio;
};

void Say(const QString& Line)
{
    puts(qUtf8Printable(Line));
    fflush(stdout);
}

bool Conclude(TStaff& Staff)
{
    Say(QString("%1 confirmed sales").arg(Staff.Testimony.ConfirmedSales.size(), 8));
    for (const auto& [What, Count] : Staff.Notes.asKeyValueRange())
        Say(QString("%1 %2").arg(Count, 8).arg(What));
    for (const QString& Fault : Staff.Faults.mid(0, 20))
        Say("FAULT: " + Fault);
    if (!Staff.Faults.isEmpty())
        Say("The pharmacy is kept in " + Staff.KeepEvidence());
    return Staff.Faults.isEmpty();
}

double Percentile(QList<double> Times, int Percent)
{
    std::ranges::sort(Times);
    return Times.value((Times.size() * Percent + 99) / 100 - 1);
}

// The usual time for saving when no other till works.
double TimeLoneSave(TStaff& Staff, int Sales)
{
    Staff.Start(Staff.Stations.front());
    Staff.WorkUntil([&] { return Staff.SaveTimes.size() >= Sales; });
    Staff.GoHome();
    return Percentile(std::exchange(Staff.SaveTimes, {}), 50);
}

bool Rush(const TSizes& Sizes)
{
    Say(QString("The rush: %1 tills for %2 s").arg(Sizes.Tills).arg(Sizes.RushMs / 1000));
    TStaff Staff(Sizes.Tills);
    const double Lone = TimeLoneSave(Staff, Sizes.WaitRatio > 0 ? 100 : 1);
    for (TStation& Station : Staff.Stations) {
        Station.Orders.PauseMs = Station.IsTill() ? Sizes.PauseMs : Sizes.PauseMs / 2;
        Staff.Start(Station);
    }
    const QDeadlineTimer End(Sizes.RushMs);
    Staff.WorkUntil([&] { return End.hasExpired() && Staff.SaveTimes.size() >= Sizes.Tills; });
    Staff.GoHome();
    Staff.CheckBooks();

    double Load = 0;
    getloadavg(&Load, 1);
    const double Slow = Percentile(Staff.SaveTimes, 99);
    Say(QString::asprintf(
        "  a save: %.1f ms alone; half within %.1f, 90 %% within %.1f, 99 %% within %.1f (%.1f times), "
        "all within %.1f; load %.1f",
        Lone, Percentile(Staff.SaveTimes, 50), Percentile(Staff.SaveTimes, 90), Slow, Slow / Lone,
        Percentile(Staff.SaveTimes, 100), Load));
    if (Sizes.WaitRatio > 0 && Slow > Sizes.WaitRatio * Lone)
        Staff.Faults += "saves wait too long";
    return Conclude(Staff);
}

bool Fire(const TSizes& Sizes)
{
    Say(QString("The fire: %1 tills are killed %2 times, the server %3")
            .arg(Sizes.Tills)
            .arg(Sizes.Kills)
            .arg(Sizes.ServerKills));
    TStaff Staff(Sizes.Tills);
    int Kills = 0, ServerKills = 0;
    const auto Start = [&](TStation& Station) {
        const auto Doomed = std::ranges::count_if(Staff.Stations, [](const TStation& Other) {
            return Other.IsTill() && Other.IsRunning && Other.Orders.IsDoomed;
        });
        const bool MayDie = Station.IsTill() || AtRandom(1, 3) == 1; // kills of clerks come on top
        Station.Orders.IsDoomed = MayDie && Kills + (Station.IsTill() ? Doomed : 0) < Sizes.Kills;
        Station.Orders.PauseMs = Sizes.PauseMs / (Station.IsTill() ? 8 : 2);
        Staff.Start(Station);
    };
    Staff.OnDown = [&](TStation& Station, bool WasKilled) {
        if (WasKilled) {
            const QString State = Station.IsTill() ? Staff.StateOfLastSale(Station) : QString();
            Kills += !State.isEmpty();
            ++Staff.Notes["kills " + (!Station.IsTill() ? "of a clerk"
                                      : State.isEmpty() ? "that came too late to count"
                                                        : State)];
            Staff.CheckBooks();
        }
        Start(Station);
    };
    // The server is killed now and then between the other kills, each time while a till saves.
    Staff.OnSaving = [&](const TStation& Till) {
        if (Till.HasLostServer || ServerKills == Sizes.ServerKills ||
            Kills * (Sizes.ServerKills + 1) < (ServerKills + 1) * Sizes.Kills)
            return;
        QThread::msleep(ulong(AtRandom(0, int(Percentile(Staff.SaveTimes, 50) * 2))));
        Staff.KillAndStartServer();
        Staff.Notes["kills of the server"] = ++ServerKills;
        Staff.CheckBooks();
        Say(QString("  so far: %1 kills of tills, %2 of the server").arg(Kills).arg(ServerKills));
    };
    for (TStation& Station : Staff.Stations)
        Start(Station);
    Staff.WorkUntil([&] {
        return Kills >= Sizes.Kills && ServerKills >= Sizes.ServerKills &&
               std::ranges::none_of(Staff.Stations, &TStation::HasLostServer);
    });
    Staff.GoHome();
    if (Staff.Faults.isEmpty())
        Staff.CheckBooks();
    return Conclude(Staff);
}

TSizes ReadSizes()
{
    QCommandLineParser Parser;
    Parser.addHelpOption();
    Parser.addOptions({
        {"tills", "How many sell at once (20).", "number", "20"},
        {"pause", "From one sale of a till to its next in the rush (4).", "seconds", "4"},
        {"minutes", "How long the rush lasts (10); 0 leaves it out.", "minutes", "10"},
        {"wait-ratio", "What 99 of 100 saves may take, in lone ones (10); 0: any time.", "ratio", "10"},
        {"kills", "Of tills (1000).", "number", "1000"},
        {"server-kills", "Of the server (20).", "number", "20"},
    });
    Parser.process(QCoreApplication::arguments());
    const auto Value = [&](const char* Name) { return Parser.value(Name).toDouble(); };
    return {std::max(int(Value("tills")), 1), int(Value("pause") * 1000),
            int(Value("minutes") * 60'000),   int(Value("kills")),
            int(Value("server-kills")),       Value("wait-ratio")};
}

} // namespace

int main(int Count, char** Words)
try {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_LOGGING_RULES", "default.warning=false"); // hides warnings of the platform
    qputenv("FIREBIRD", SourcePath("Database/firebird").toUtf8());
    qputenv("TZ", "Europe/Sofia"); // the sample's last day is today by Bulgarian time
    TApplication Application(Count, Words);
    QLocale::setDefault(QLocale(QLocale::Bulgarian));
    if (Application.arguments().value(1) == "--workstation")
        return RunWorkstation(TOrders::Read(Application.arguments().mid(2)));

    const TSizes Sizes = ReadSizes();
    if (!TTestServer::IsAvailable()) {
        Say("There is no database server: TAVORIN_SERVER names the folder that ./test unpacks, build/server.");
        return Skipped;
    }
    const bool HasStoodRush = Sizes.RushMs == 0 || Rush(Sizes);
    const bool HasStoodFire = Sizes.Kills + Sizes.ServerKills == 0 || Fire(Sizes);
    return HasStoodRush && HasStoodFire ? 0 : 1;
} catch (const EError& Error) {
    Say("FAULT: " + Error.Message());
    return 1;
}
