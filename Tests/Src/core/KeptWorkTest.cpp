#include "Src/core/files/KeptWork.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/files/Files.h"
#include "Src/core/Messages.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/SettingsFolder.h"

#include <QDir>

#include <gtest/gtest.h>

namespace {

class KeptWork : public testing::Test {
protected:
    KeptWork() { Leave("first"); }

    void Leave(const QString& Text) const
    {
        WriteFile(Name, [&](QIODevice& File) { WriteAll(File, Text.toUtf8()); });
    }
    QStringList Files() const { return QDir(Folder.path()).entryList({"*.rci*"}, QDir::Files, QDir::Name); }

    TAnswers Answers;
    const TSettingsFolder Remembered;
    const QTemporaryDir Folder;
    const QString Name = Folder.filePath("Work.rci");
    QByteArray Read;
    const TKeptWork::TTransfer Take = [this](const QString& File) { Read = ReadFile(File); };
};

} // namespace

TEST_F(KeptWork, GoesOnIsDeletedOrStays)
{
    for (const auto& [Answer, IsRead, Remains] :
         {std::tuple("Cancel", false, true), {"Yes", true, true}, {"No", false, false}}) {
        Read.clear();
        Answers.Click(Answer);
        TKeptWork Kept(Name);
        EXPECT_EQ(Kept.Resume("Да продължим ли?", Take), IsRead) << Answer;
        EXPECT_EQ(Read == "first", IsRead) << Answer;
        EXPECT_EQ(QFile::exists(Name), Remains) << Answer;
        EXPECT_EQ(Kept.FileName() == Name, QString(Answer) != "Cancel"); // new work gets another file
    }
}

TEST_F(KeptWork, BelongsToOneWindow)
{
    std::optional<TKeptWork> First(std::in_place, Name);
    EXPECT_TRUE(First->Resume({}, Take));
    TKeptWork Second(Name);
    EXPECT_FALSE(Second.Resume({}, Take));
    Second.Begin(0,
                 [](const QString& File) { WriteFile(File, [](QIODevice& To) { WriteAll(To, "second"); }); });
    KeepOpenWork(); // as it happens when the connection is lost
    EXPECT_EQ(ReadFile(Name), "first");
    First.reset(); // ends as by a crash
    EXPECT_EQ(TKeptWork(Name).FileName(), Name);
    Second.Drop();
    EXPECT_FALSE(Second.IsWaiting());
}

TEST_F(KeptWork, ThatCantBeReadIsPutAside)
{
    TKeptWork Kept(Name);
    EXPECT_THROW(Kept.Resume({}, [](const QString&) { throw EDatabaseError("Няма връзка", "", 1, 1); }),
                 EDatabaseError);
    EXPECT_TRUE(Kept.IsWaiting());
    Answers.Click("OK");
    EXPECT_FALSE(Kept.Resume({}, [](const QString&) { throw EError("Половин файл"); }));
    EXPECT_FALSE(Kept.IsWaiting());
    EXPECT_EQ(Files().filter(".bad").size(), 1);
}

TEST_F(KeptWork, IsLostOnlyAfterAQuestion)
{
    TKeptWork Kept(Name);
    Kept.Begin(0, [](const QString&) { throw EError("Дискът е пълен"); });
    for (const char* Answer : {"No", "Yes"}) {
        Answers.Click(Answer);
        EXPECT_EQ(Kept.MayClose(), *Answer == 'Y');
    }
}
