#include "Library/processes/DVExec.h"
#include "Library/processes/DVOneInstance.h"
#include "Library/processes/Running.h"
#include "Platform/forms/Guard.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>
#include <QTimer>
#include <QWidget>

#include <gtest/gtest.h>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Stands in for the wait window: keeps what it was told, and can press its own Cancel button.
struct TFakeWindow : TExecWaitWindow {
    static inline QStringList Calls;
    static inline int CancelAfter = -1;

    explicit TFakeWindow(TDVExec& Exec)
    {
        if (CancelAfter >= 0)
            QTimer::singleShot(CancelAfter, [&Exec] { Exec.CancelWait(); });
    }
    ~TFakeWindow() override { Calls += "closed"; }
    void SetMessage(const QString& Text) override { Calls += Text; }
    void SetAllowCancel(bool Allow) override { Calls += Allow ? "cancel" : "no cancel"; }
    void Show() override { Calls += "shown"; }
};

class Exec : public testing::Test {
protected:
    Exec()
    {
        TFakeWindow::Calls.clear();
        TFakeWindow::CancelAfter = -1;
        CreateExecWaitWindow = [](TDVExec& Each) { return std::make_unique<TFakeWindow>(Each); };
    }
    ~Exec() override { CreateExecWaitWindow = nullptr; }
};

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
    EXPECT_TRUE(Until(5000, [&] { return QFile::exists(Folder.filePath("later")); })); // outlived its object

    TProcess Process;
    EXPECT_TRUE(StartProcess("sleep 0.1", false, Process));
    EXPECT_TRUE(Process.IsRunning());
    EXPECT_TRUE(Process.Wait(5000));
    EXPECT_EQ(Process.ExitCode(), 0);
}

TEST_F(Exec, WaitsBehindItsWindow)
{
    TDVExec Runner;
    int Checks = 0;
    Runner.ProgName = "sleep";
    Runner.ProgParams = "0.7";
    Runner.Wait = true;
    Runner.Timeout = TDVExec::HalfSecond;
    Runner.WaitCallback = [&](TDVExec& Sender, bool& Cancel) {
        EXPECT_FALSE(Cancel);
        Sender.SetAllowCancel(true);
        ++Checks;
    };
    Runner.Execute();
    EXPECT_GE(Checks, 1);
    EXPECT_FALSE(Runner.StillActive());
    EXPECT_EQ(TFakeWindow::Calls, QStringList({"Waiting for the application to terminate...", "no cancel",
                                               "shown", "cancel", "closed"}));
}

TEST_F(Exec, ACancelledWaitLeavesTheProgramRunning)
{
    TDVExec Runner;
    Runner.ProgName = "sleep";
    Runner.ProgParams = "1";
    Runner.Wait = true;
    Runner.Timeout = 100;
    TFakeWindow::CancelAfter = 50;
    Runner.Execute();
    EXPECT_TRUE(Runner.StillActive());
    EXPECT_EQ(TFakeWindow::Calls.last(), "closed");

    TFakeWindow::CancelAfter = -1;
    Runner.ProgParams = "0.1";
    Runner.Execute();
    EXPECT_FALSE(Runner.StillActive());
}

TEST_F(Exec, SaysWhyAProgramDidNotStart)
{
    TDVExec Runner;
    Runner.ProgName = "/no/such/program";
    try {
        Runner.Execute();
        FAIL();
    } catch (const EError& Error) {
        EXPECT_EQ(Error.Message(), "System error: No such file or directory Returncode: 1 Reasoncode: 2");
    }
    EXPECT_EQ(Runner.Returncode(), 1);
    EXPECT_EQ(Runner.Reasoncode(), 2);
}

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
    Later->OnApplicationExists = [](TDVOneInstance& Sender) { Sender.RaisePriorInstance = true; };
    Later->Loaded();
    QCoreApplication::exec();
    EXPECT_TRUE(Ended);
    EXPECT_TRUE(Shown.startsWith("Програмата вече е стартирана.")) << qPrintable(Shown);
    delete Later;
    EXPECT_TRUE(Until(2000, [&] { return !First.isMinimized(); }));
    QObject::disconnect(Quit);
    ShowFailure = Before;
}
