#include "Src/core/files/Downloads.h"
#include "Library/messages/WaitForm.h"
#include "Platform/files/Files.h"
#include "Platform/system/RunningPrograms.h"
#include "Src/core/files/ProgramFiles.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/shared-ui/messages/WebViewer.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Support/Pharmacy.h"

#include <QApplication>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

class Downloads : public TPharmacyTest {
protected:
    // Publishes a package with one script, packed as the maker's server has its programs.
    void Publish(const QString& Package, const QString& Program, const QByteArray& Script)
    {
        const QTemporaryDir Packed;
        QDir().mkpath(QFileInfo(Packed.filePath(Program)).path());
        WriteFile(Packed.filePath(Program), [&](QIODevice& File) { WriteAll(File, "#!/bin/sh\n" + Script); });
        QFile::setPermissions(Packed.filePath(Program), QFile::ReadOwner | QFile::ExeOwner);
        QProcess::execute("7zz", {"a", "-bso0", "-bsp0", Folder.filePath(Package), Packed.filePath("*")});
        Server.Put("/x/updates/LumethTools/" + Package, ReadFile(Folder.filePath(Package)));
    }

    const QTemporaryDir Folder;
    TUpdateServer Server;
};

TEST_F(Downloads, TheViewerIsInstalledOnlyFromSoundFilesAndAnswers)
{
    GetChainHttpFolderURL.Write(Server.Address());
    Publish("jre.zip", "bin/java", "");
    Publish("WebViewer.zip", "WebViewer",
            R"(printf 'responseCode=1\nwebViewResultURL=%s\n' `grep contentLocation "$1"` >"${1%.txt}.ans")");
    TWebViewer Viewer(Folder.filePath("tools"));

    Server.Fault = TUpdateServer::EFault::ChangedByte;
    Answers.Do([](TForm& Form) { Form.close(); });
    EXPECT_FALSE(Viewer.ShowWebContent("https://claims.example/"));
    EXPECT_FALSE(QFile::exists(Folder.filePath("tools/jre/bin/java")));

    Server.Fault = TUpdateServer::EFault::None;
    EXPECT_TRUE(Viewer.ShowWebContent("https://claims.example/"));
    EXPECT_EQ(Viewer.ResultURL, "contentLocation=https://claims.example/");
    EXPECT_TRUE(QDir(Folder.filePath("tools/apps/WebViewer/logs")).isEmpty());
}

TEST_F(Downloads, ADigestThatCrossesTheNetworkInTheClearVouchesForNothing)
{
    Publish("jre.zip", "bin/java", "");
    const QString Path = "/x/updates/LumethTools/jre.zip", Target = Folder.filePath("taken.zip");
    // The same server, at an address that isn't known to be this computer's.
    GetChainHttpFolderURL.Write(Server.Address().replace("127.0.0.1", "0.0.0.0"));
    ASSERT_TRUE(IsURLReachable(GetChainHttpFolderURL() + Path, 5000));
    EXPECT_FALSE(DownloadFromUpdateServer(Path, Target));
    EXPECT_FALSE(QFile::exists(Target));
}

TEST_F(Downloads, ASilentServerIsGivenUpWithTheKeyboard)
{
    Server.Put("/list.zip", "goods");
    Server.Fault = TUpdateServer::EFault::Silent;
    QTimer Impatience;
    QObject::connect(&Impatience, &QTimer::timeout, [] {
        if (auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
            Wait && Wait->acCancel->isVisible())
            QTest::keyClick(Wait->windowHandle(), Qt::Key_Escape);
    });
    Impatience.start(100);
    for (const bool HasWindow : {false, true}) {
        TDVExecWaitForm Wait("Сваляне на списък...");
        if (HasWindow)
            Wait.Show();
        QElapsedTimer Waited;
        Waited.start();
        EXPECT_FALSE(DownloadURLToFile(Server.Address() + "/list.zip", Folder.filePath("list.zip")));
        EXPECT_LT(Waited.elapsed(), 5000);
        EXPECT_EQ(Wait.Cancelled(), HasWindow);
    }
}

TEST_F(Downloads, FilesAreListedCopiedAndNamed)
{
    QDir(Folder.path()).mkpath("in/deeper");
    for (const char* Name : {"in/a.avd", "in/b.1$$", "in/c.txt", "in/deeper/d.txt"})
        EXPECT_TRUE(CanCreateFile(Folder.filePath(Name)));
    EXPECT_TRUE(ShellCopyPath(Folder.filePath("in"), Folder.filePath("out")));
    EXPECT_TRUE(QFile::exists(Folder.filePath("out/deeper/d.txt")));
    EXPECT_EQ(ListDeliveryFiles(Folder.filePath("out")), QStringList({"b.1$$", "a.avd"}));

    QString Name;
    Answers.Choose({"/tmp/v1.2/report.txt"});
    EXPECT_TRUE(SelectSaveFileName(Name, ".xls", "XLS (*.xls)"));
    EXPECT_EQ(Name, "/tmp/v1.2/report.txt.xls");
    EXPECT_TRUE(
        IsProcessRunning(' ' + QFileInfo(QCoreApplication::applicationFilePath()).fileName().toUpper()));
    EXPECT_FALSE(IsProcessRunning("no such program"));
}
