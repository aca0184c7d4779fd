#include "Bench/under-fire/Workstation.h"

#include "Bench/under-fire/Goods.h"
#include "Platform/forms/Form.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Failures.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/TestServer.h"

#include <QAbstractButton>
#include <QLabel>
#include <QTimer>

#include <csignal>
#include <sys/prctl.h>

namespace {

void Rest(qint64 Milliseconds)
{
    QEventLoop Resting;
    QTimer::singleShot(std::max<qint64>(Milliseconds, 0), &Resting, &QEventLoop::quit);
    Resting.exec();
}

QString LabelsOf(const TForm& Window)
{
    QStringList Texts;
    for (const QLabel* Label : Window.findChildren<QLabel*>())
        Texts += Label->text();
    return Texts.join(' ').simplified();
}

void DoJob(const TOrders& Orders)
{
    switch (Orders.Job) {
    case EJob::StockUp:
        return StockUp();
    case EJob::Till:
        return WorkAtTill(Orders);
    case EJob::Receiving:
        return ReceiveDeliveries(Orders);
    case EJob::WriteOffs:
        return WriteGoodsOff(Orders);
    case EJob::Reports:
        return RunReports(Orders);
    case EJob::Ordering:
        return SendOrders(Orders);
    case EJob::FundLists:
        return ApplyFundLists(Orders);
    }
}

} // namespace

QStringList TOrders::Words() const
{
    QStringList Words{Database, Folder};
    for (const int Number :
         {int(Job), Till, Last, Next, Step, PauseMs, int(IsDoomed), Gateway, Chain, Supplier})
        Words += QString::number(Number);
    return Words;
}

TOrders TOrders::Read(const QStringList& Words)
{
    const auto Number = [&](int At) { return Words.value(At).toInt(); };
    return {EJob(Number(2)), Words.value(0), Words.value(1), Number(3), Number(4),  Number(5),
            Number(6),       Number(7),      Number(8) != 0, Number(9), Number(10), Number(11)};
}

int RunWorkstation(const TOrders& Orders)
{
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    qputenv("TAVORIN_SETTINGS", Orders.Folder.toUtf8());
    qputenv("XDG_DATA_HOME", Orders.Folder.toUtf8());
    const TAppOptionsOwner Options = OpenAppOptions(Orders.Folder + "/Tavorin.ini");
    AppOptions->SetBackupDir(Orders.Folder);
    InstallFailureHandler(false);
    AnswerWindows([](TForm&, const QString&) { return false; });
    TDM Module;
    const bool IsDone = Guarded([&] {
        Module.Connect(Orders.Database, "SYSDBA", TTestServer::Password);
        SetCurrentUser(GetQueryValue("SELECT ID FROM APP_USER WHERE NAME = 'Мария Петрова'").toInt());
        N18Login(GetCurrentUserID());
        const TAppGeneralOptions General;
        DoJob(Orders);
    });
    return IsDone ? 0 : 1;
}

void Tell(const char* Word, const QVariant& What)
{
    printf("%s %s\n", Word, qUtf8Printable(What.toString()));
    fflush(stdout);
}

void Note(const QString& Text)
{
    QFile Notes(qEnvironmentVariable("TAVORIN_SETTINGS") + "/windows");
    Notes.open(QFile::Append);
    Notes.write((QTime::currentTime().toString("hh:mm:ss.zzz ") + Text + '\n').toUtf8());
}

void UntilClosingTime(const TOrders& Orders, const std::function<void(int Number)>& Work)
{
    Rest(AtRandom(0, Orders.PauseMs));
    for (int Number = Orders.Next; !QFile::exists(Orders.Folder + "/../" + ClosingTimeFile);
         Number += Orders.Step) {
        const QDeadlineTimer NextOne(AtRandom(Orders.PauseMs / 2, Orders.PauseMs * 3 / 2));
        Tell("begins", Number);
        Work(Number);
        Tell("ends", Number);
        Rest(NextOne.remainingTime());
    }
}

void AnswerWindows(std::function<bool(TForm& Window, const QString& Text)> Answer)
{
    TForm::BeforeModal = [Answer = std::move(Answer)](TForm& Window) {
        const QString Text = LabelsOf(Window);
        Note(Window.windowTitle() + ": " + Text);
        if (Answer(Window, Text))
            return true;
        Tell("sees", Window.windowTitle() + ": " + Text);
        // After a kill the server may keep the workstation's connection, and the locks with it.
        if (auto* Disconnect = Window.findChild<QAbstractButton*>("Disconnect"))
            Disconnect->click();
        else
            Window.CloseWith(mrCancel);
        return true;
    };
}

void ActIn(TForm& Window, const QString& Action)
{
    Find<TAction>(Window, Action)->Execute();
}
