#include "Library/messages/WaitForm.h"
#include "Library/processes/DVExec.h"
#include "Library/processes/DVOneInstance.h"
#include "Library/processes/Running.h"
#include "Platform/forms/Guard.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>
#include <QTimer>

#include <gtest/gtest.h>

#ifdef Q_OS_UNIX
#include <csignal>
#include <sys/wait.h>
#include <unistd.h>
#endif

namespace {

TDVExecWaitForm* WaitWindow()
{
    for (QWidget* Window : QApplication::topLevelWidgets())
        if (auto* Form = qobject_cast<TDVExecWaitForm*>(Window); Form && Form->isVisible())
            return Form;
    return nullptr;
}

template <typename T>
bool Until(int Milliseconds, T Condition)
{
    QElapsedTimer Timer;
    for (Timer.start(); !Condition() && Timer.elapsed() < Milliseconds;)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    return Condition();
}

} // namespace

TEST(Running, GivesExitCodesAndFollowsTheProgram)
{
    QTemporaryDir Folder;
    EXPECT_EQ(ExecAndWait("sh -c \"exit 3\"", false), 3);
    EXPECT_EQ(ExecAndWait("sh -c \"kill -9 $$\"", false), 137);
    EXPECT_EQ(ExecAndWait("/no/such/program", false), -1);
    EXPECT_EQ(ExecAndWait("", false), -1);
    EXPECT_EQ(ExecAndWait("sh -c \"echo 1 > 'a b'\"", true, Folder.path()), 0);
    EXPECT_TRUE(QFile::exists(Folder.filePath("a b")));

    EXPECT_TRUE(ExecNoWait("sh -c \"sleep 0.1; echo 1 > later\"", false, Folder.path()));
    EXPECT_FALSE(ExecNoWait("/no/such/program", false));
    EXPECT_TRUE(Until(5000, [&] { return QFile::exists(Folder.filePath("later")); })); // outlives its object

    TProcess Process;
    EXPECT_TRUE(StartProcess("sleep 0.1", false, Process));
    EXPECT_TRUE(Process.IsRunning());
    EXPECT_TRUE(Process.Wait(5000));
    EXPECT_EQ(Process.ExitCode(), 0);

    Process.Input = "secret\n"; // the program gets this line, then the end of its input
    EXPECT_TRUE(Process.Start("sh", {"-c", "read Word; ! read More && test $Word = secret"}));
    EXPECT_TRUE(Process.Wait(5000));
    EXPECT_EQ(Process.ExitCode(), 0);
}

TEST(Exec, WaitsBehindItsWindow)
{
    TDVExec Runner;
    int Checks = 0;
    Runner.ProgName = "sleep";
    Runner.ProgParams = "1.5";
    Runner.Wait = true;
    Runner.Timeout = TDVExec::HalfSecond;
    Runner.WaitCallback = [&](TDVExec& Sender, bool& Cancel) {
        EXPECT_FALSE(Cancel);
        ASSERT_TRUE(WaitWindow());
        EXPECT_EQ(WaitWindow()->acCancel->isVisible(), Checks++ > 0);
        Sender.SetAllowCancel(true);
        EXPECT_TRUE(WaitWindow()->acCancel->isVisible());
    };
    Runner.Execute();
    EXPECT_GE(Checks, 1);
    EXPECT_FALSE(Runner.StillActive());
    EXPECT_FALSE(WaitWindow());
}

TEST(Exec, ACancelledWaitLeavesTheProgramRunning)
{
    TDVExec Runner;
    Runner.ProgName = "sleep";
    Runner.ProgParams = "1";
    Runner.Wait = true;
    Runner.Timeout = 100;
    Runner.SetAllowCancel(true);
    QTimer::singleShot(50, [] { WaitWindow()->acCancel->Execute(); });
    Runner.Execute();
    EXPECT_TRUE(Runner.StillActive());
    EXPECT_FALSE(WaitWindow());

    Runner.ProgParams = "0.1";
    Runner.Execute();
    EXPECT_FALSE(Runner.StillActive());
}

TEST(Exec, SaysWhyAProgramDidNotStart)
{
    TDVExec Runner;
    Runner.ProgName = "/no/such/program";
    try {
        Runner.Execute();
        FAIL();
    } catch (const EError& Error) {
        EXPECT_EQ(Error.Message(),
                  "System error: " + qt_error_string(ENOENT) + " Returncode: 1 Reasoncode: 2");
    }
    EXPECT_EQ(Runner.Returncode(), 1);
    EXPECT_EQ(Runner.Reasoncode(), 2);
}

#ifdef Q_OS_UNIX
TEST(OneInstance, IsHeldByOneProcessAndFreedWhenItDies)
{
    const QString Name = "instance-test-" + QString::number(getpid());
    int Ready[2];
    ASSERT_EQ(pipe(Ready), 0);
    const pid_t Other = fork();
    if (Other == 0) {
        const TInstanceLock Lock(Name);
        const char Held = Lock.IsHeld();
        if (write(Ready[1], &Held, 1) == 1)
            pause();
        _exit(0);
    }
    char Held = 0;
    ASSERT_EQ(read(Ready[0], &Held, 1), 1);
    EXPECT_TRUE(Held);
    EXPECT_FALSE(TInstanceLock(Name).IsHeld());
    kill(Other, SIGKILL);
    waitpid(Other, nullptr, 0);
    EXPECT_TRUE(TInstanceLock(Name).IsHeld());
}
#endif

TEST(OneInstance, ALaterCopyAsksWhatToDoAndRaisesTheFirst)
{
    QWidget First, Second;
    First.setObjectName("MainForm");
    auto* Guard = new TDVOneInstance(&First);
    Guard->OnApplicationExists = [](TDVOneInstance&) { FAIL(); };
    Guard->Loaded();
    First.showMinimized();
    try {
        TDVOneInstance Duplicate(&First);
        FAIL();
    } catch (const EDVOneInstance& Error) {
        EXPECT_EQ(Error.Message(), "OneInstance component duplicated in MainForm");
    }

    QString Shown;
    const auto Before = std::exchange(ShowFailure, [&](const EError& Error) { Shown = Error.Message(); });
    bool Ended = false;
    const auto Quit = QObject::connect(qApp, &QCoreApplication::aboutToQuit, [&] { Ended = true; });
    auto* Later = new TDVOneInstance(&Second);
    Later->InformUser = true;
    Later->OnApplicationExists = [](TDVOneInstance& Sender) {
        Sender.RaisePriorInstance = true;
        EXPECT_FALSE(Sender.IsOfAnotherUser());
    };
    Later->Loaded();
    QCoreApplication::exec();
    EXPECT_TRUE(Ended);
    EXPECT_TRUE(Shown.startsWith("Програмата вече е стартирана.")) << qPrintable(Shown);
    delete Later;
    EXPECT_TRUE(Until(2000, [&] { return !First.isMinimized(); }));
    QObject::disconnect(Quit);
    ShowFailure = Before;
}

TEST(OneInstance, ACopyThatHearsNobodyIsAnotherUsers)
{
    const TInstanceLock Theirs(QFileInfo(QCoreApplication::applicationFilePath()).fileName());
    ASSERT_TRUE(Theirs.IsHeld());
    TDVOneInstance Ours(nullptr);
    Ours.Terminate = false;
    Ours.Loaded();
    EXPECT_TRUE(Ours.IsOfAnotherUser());
}
