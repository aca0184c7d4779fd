#include "Library/files/Deleting.h"
#include "Library/files/Folders.h"
#include "Library/files/LogFile.h"
#include "Platform/values/Errors.h"

#include <QTemporaryDir>
#include <QThread>

#include <gtest/gtest.h>

namespace {

class Files : public testing::Test {
protected:
    QString Path(const QString& Name) const { return FFolder.filePath(Name); }

    void Make(const QString& Name, const QByteArray& Content = "x") const
    {
        QDir().mkpath(QFileInfo(Path(Name)).path());
        QFile File(Path(Name));
        ASSERT_TRUE(File.open(QIODevice::WriteOnly));
        File.write(Content);
    }

    QByteArray Read(const QString& Name) const
    {
        QFile File(Path(Name));
        File.open(QIODevice::ReadOnly);
        return File.readAll();
    }

private:
    QTemporaryDir FFolder;
};

} // namespace

TEST_F(Files, ATreeIsDeletedButNotWhatItsLinksLeadTo)
{
    Make("Kept/a.txt");
    Make("Tree/read-only.txt");
    QFile::setPermissions(Path("Tree/read-only.txt"), QFile::ReadOwner);
    Make("Tree/.hidden/deep/b.txt");
    QFile::link(Path("Kept"), Path("Tree/link"));
    QFile::setPermissions(Path("Tree/.hidden/deep"), QFile::ReadOwner);

    EXPECT_TRUE(DeleteDirectoryTree(Path("Tree")));
    EXPECT_FALSE(QFile::exists(Path("Tree")));
    EXPECT_EQ(Read("Kept/a.txt"), "x");
    EXPECT_FALSE(DeleteDirectoryTree(Path("Tree")));
    EXPECT_FALSE(DeleteDirectoryTree(""));
}

TEST_F(Files, MasksChooseWhatIsListedAndDeleted)
{
    for (const char* Name : {"a.xls", "B.XLS", "c.txt", "plain", ".hidden.xls", "folder.xls/d"})
        Make(Name);
    EXPECT_EQ(ListFileNames(Path("*.xls")).size(), 4);
    EXPECT_EQ(ListFileNames(Path("*.*")).size(), 6);

    EXPECT_TRUE(DeleteFilesByMask(Path(""), "*.xls"));
    EXPECT_TRUE(DeleteFilesByMask(Path(""), "*.doc"));
    EXPECT_EQ(ListFileNames(Path("*")), QStringList({".hidden.xls", "c.txt", "folder.xls", "plain"}));
    DeleteFilesByPathMask(Path("*"));
    EXPECT_EQ(ListFileNames(Path("*")), QStringList("folder.xls"));
}

TEST_F(Files, SizeOfAFileThatMustBeThere)
{
    Make("a", "12345");
    EXPECT_EQ(GetFileSizeByName(Path("a")), 5);
    EXPECT_REFUSAL(GetFileSizeByName(Path("b")), "не може да бъде прочетен");
    EXPECT_TRUE(QFileInfo(GetTempFolder() + ".").isDir());
    EXPECT_TRUE(GetShellFolderPath("Desktop").endsWith('/'));
}

TEST_F(Files, LogLinesOfThreadsStayWhole)
{
    AppendToLogFile(Path("log"), "Първи ред");
    AppendToLogFile(Path("log"), "2");
    EXPECT_EQ(Read("log"), "\xCF\xFA\xF0\xE2\xE8 \xF0\xE5\xE4\r\n2\r\n");

    TLogFile Log(Path("many"), true);
    std::vector<std::unique_ptr<QThread>> Threads;
    for (char Letter : {'a', 'b', 'c', 'd'}) {
        Threads.emplace_back(QThread::create([&Log, Letter] {
            for (int Line = 0; Line < 200; ++Line)
                Log.WriteLine(QString(300, Letter));
        }));
        Threads.back()->start();
    }
    for (const auto& Thread : Threads)
        Thread->wait();
    const QList<QByteArray> Lines = Read("many").split('\n');
    EXPECT_EQ(Lines.size(), 801);
    for (const QByteArray& Line : Lines)
        EXPECT_TRUE(Line.isEmpty() || Line == QByteArray(300, Line[0]) + '\r');

    EXPECT_REFUSAL(TLogFile(Path("no/folder"), true), "не може да бъде отворен");
}
