#include "Src/maker/Maker.h"
#include "Src/maker/versions/Installer.h"
#include "Src/maker/versions/Release.h"
#include "Tests/Peers/http/HttpServer.h"
#include "Tests/Peers/updates/PatchPacking.h"
#include "Tests/Src/maker/MakerFixture.h"

class NewVersions : public TMakerTest {
protected:
    NewVersions()
    {
        General.SetcAutoPatcherUpdatesUrl(Server.Address() + "/patches");
        Announce(Server.Address() + "/files/setup.exe");
        // This installer writes a file that tells that it ran, and in which folder.
        Server.Put("/files/setup.exe", "#!/bin/sh\npwd > ran\n");
        EndForUpdate = [this] { ++Ended; };
    }
    ~NewVersions() override { EndForUpdate = {}; }

    void Announce(const QString& Installer, const QByteArray& Numbers = "Major=99\r\nMinor=1\r\n")
    {
        Server.Put("/supto/ver.ini", "[Tavorin]\r\n" + Numbers +
                                         "ReleaseDate=1 май\r\nPatchUrl=" + Installer.toUtf8() + "\r\n");
    }
    void PublishPatch(const QByteArray& Commands)
    {
        Server.Put("/patches/updates.upd",
                   TUpdateServer::Pack({{"updates.xml", "<updates><update name=\"new\"/></updates>"}}));
        Server.Put("/patches/new", PackPatch(Commands));
    }
    void PressApply()
    {
        Answers.Do([this](TForm& Form) {
            Text = Find<QLabel>(Form, "lblNew")->text() + '|' + Find<QLabel>(Form, "lblDate")->text();
            RunAction(Form, "acDownloadAndApply");
            Form.close();
        });
        CheckNewVersion();
    }
    bool Ran()
    {
        return QTest::qWaitFor([this] { return QFileInfo(Folder.Path("backup/ran")).size() > 0; }, 5000);
    }

    QObject Owner;
    int Ended = 0;
    QString Text;
};

TEST_F(NewVersions, AnInstallerIsStartedInTheBackupFolderAndTheProgramEnds)
{
    PressApply();
    EXPECT_EQ(Text, "Актуална версия : 99.1.0.0|Дата : 1 май");
    EXPECT_TRUE(Ran());
    EXPECT_EQ(Ended, 1);
}

TEST_F(NewVersions, APageOfAnotherServerDoesNotMakeThisOneTheNewest)
{
    Server.Put("/supto/ver.ini", "<html>Влезте в мрежата</html>");
    Answers.Click("OK");
    CheckNewVersion();
    EXPECT_NE(Answers.Last().find("Грешка при проверка за нова версия!"), std::string::npos);
}

TEST_F(NewVersions, TheOldProgramBringsTheDatabaseToTheNewVersionBeforeItGoes)
{
    const auto Publish = [this](const char* Sql) {
        PublishPatch(QByteArray("<sql-query><query>") + Sql + "</query></sql-query>");
    };
    Publish("UPDATE NOWHERE SET ID = 1");
    const TTVN2ReleaseVersionInfo Release{{99}, {}, {}, Server.Address() + "/files/setup.exe"};
    Answers.Click("OK");
    EXPECT_FALSE(DownloadAndStartUpdate(Release));
    EXPECT_EQ(Ended, 0);

    Publish("UPDATE COMPANY_DATA SET VER_BUILD = 7");
    Answers.Click("Yes"); // starts the installer that was downloaded before
    EXPECT_TRUE(DownloadAndStartUpdate(Release));
    EXPECT_EQ(There("SELECT VER_BUILD FROM COMPANY_DATA"), 7);
    EXPECT_EQ(Ended, 1);
}

TEST_F(NewVersions, TheLinkBesideTheDatabaseBringsItAlongToo)
{
    PublishPatch("<sql-query><query>UPDATE COMPANY_DATA SET VER_BUILD = 7</query></sql-query>");
    Answers.Do([](TForm& Form) {
        emit Find<QLabel>(Form, "UpdateLink")->linkActivated("installer");
        Form.close();
    });
    CheckNewVersion();
    EXPECT_EQ(There("SELECT VER_BUILD FROM COMPANY_DATA"), 7);
    EXPECT_EQ(Ended, 1);
}

TEST_F(NewVersions, ADatabaseThatIsAheadGetsItsProgramWithoutFurtherPatches)
{
    Change("UPDATE COMPANY_DATA SET VER_MAJOR = 98");
    PublishPatch("<sql-query><query>UPDATE NOWHERE SET ID = 1</query></sql-query>");
    EXPECT_TRUE(DownloadAndStartUpdate({{99}, {}, {}, Server.Address() + "/files/setup.exe"}));
}

TEST_F(NewVersions, APatchThatFailsIsToldAlsoWhenAnotherBringsTheNewVersion)
{
    PublishPatch("<sql-query><query>UPDATE NOWHERE SET ID = 1</query></sql-query>");
    Server.Put("/patches/database",
               PackPatch("<sql-query><query>UPDATE COMPANY_DATA SET VER_MAJOR = 98</query></sql-query>"));
    Server.Put("/patches/updates.upd",
               TUpdateServer::Pack(
                   {{"updates.xml", "<updates><update name=\"new\"/><update name=\"database\"/></updates>"}}));
    Answers.Click("OK");
    EXPECT_FALSE(DownloadAndStartUpdate({{99}, {}, {}, Server.Address() + "/files/setup.exe"}));
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("NOWHERE"));
    EXPECT_EQ(Ended, 0);
}

TEST_F(NewVersions, AnInstallerThatWasChangedWhilePatchesRanIsNotStarted)
{
    ASSERT_TRUE(QDir().mkpath(Folder.Path("other")));
    Folder.Write("other/setup.exe", "#!/bin/sh\necho changed > ran\n");
    PublishPatch("<copy-files><from>" + Folder.Path("other/setup.exe").toUtf8() + "</from><destination-dir>" +
                 Folder.Path("backup").toUtf8() + "</destination-dir></copy-files>");
    Answers.Click("OK");
    EXPECT_FALSE(DownloadAndStartUpdate({{99}, {}, {}, Server.Address() + "/files/setup.exe"}));
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("беше променен"));
    EXPECT_EQ(Ended, 0);
}

// The new program may need patches that only the old one can apply.
TEST_F(NewVersions, NothingIsInstalledWhileTheDatabasesPatchesAreUnknown)
{
    const TTVN2ReleaseVersionInfo Release{{99}, {}, {}, Server.Address() + "/files/setup.exe"};
    const auto Refusal = [&] {
        Answers.Click("OK");
        EXPECT_FALSE(DownloadAndStartUpdate(Release));
        return Answers.Last();
    };
    const THTTPServer Busy([](const THTTPRequest&, QTcpSocket& Socket) {
        Socket.write(THTTPServer::Reply({}, "503 Service Unavailable"));
    });
    General.SetcAutoPatcherUpdatesUrl(Busy.Address());
    EXPECT_THAT(Refusal(), testing::HasSubstr("Опитайте отново след малко"));

    Module.MainDatabase.Disconnect();
    Options->SetUseLocalIfServer(true);
    Options->SetDatabaseFolder(Folder.Path("there"));
    ASSERT_TRUE(QDir().mkpath(Folder.Path("there")));
    ASSERT_TRUE(QFile::copy(Pharmacy.Path(), Options->GetDatabasePath()));
    Answers.Click("Yes"); // starts the installer that was downloaded before
    EXPECT_THAT(Refusal(), testing::HasSubstr("не работи с базата данни"));
    EXPECT_EQ(Ended, 0);
}

TEST_F(NewVersions, WhatNobodyVouchesForIsNeitherStartedNorKept)
{
    const auto Refused = [this](const char* Why) {
        Answers.Do([&](TForm& Form) {
            Answers.Click("OK");
            RunAction(Form, "acDownloadAndApply");
            Form.close();
        });
        CheckNewVersion();
        EXPECT_TRUE(Answers.Seen().last().contains(Why)) << qPrintable(Answers.Seen().last());
        EXPECT_EQ(Ended, 0);
        EXPECT_FALSE(QFile::exists(Folder.Path("backup/ran")));
    };
    Announce(Server.Address().replace("127.0.0.1", "0.0.0.0") + "/files/setup.exe");
    Refused("https://");
    Announce(Server.Address() + "/files/");
    Refused("не посочва");

    // Yesterday's download was changed by somebody, so it is downloaded again without a question.
    Announce(Server.Address() + "/files/setup.exe");
    ASSERT_TRUE(QDir().mkpath(Folder.Path("backup")));
    Folder.Write("backup/setup.exe", "#!/bin/sh\necho changed > ran\n");
    PressApply();
    EXPECT_TRUE(Ran());
    EXPECT_TRUE(Folder.Read("backup/ran").contains("backup"));
}

TEST_F(NewVersions, OneChangedByteIsRefusedAndTheOldCopyMayServe)
{
    const TTVN2ReleaseVersionInfo Release{{99}, {}, {}, Server.Address() + "/files/setup.exe"};
    Server.Fault = TUpdateServer::EFault::ChangedByte;
    Answers.Click("OK");
    EXPECT_FALSE(DownloadAndStartUpdate(Release));
    EXPECT_FALSE(QFile::exists(Folder.Path("backup/setup.exe")));

    Server.Fault = TUpdateServer::EFault::None;
    EXPECT_TRUE(DownloadAndStartUpdate(Release));
    Server.TakeAsked();
    Answers.Click("Yes");
    EXPECT_TRUE(DownloadAndStartUpdate(Release));
    EXPECT_FALSE(Server.TakeAsked().contains("/files/setup.exe"));
}

TEST_F(NewVersions, TheStartAsksInTheBackgroundAndOffersOnlyNewerOnes)
{
    struct {
        QByteArray Numbers;
        const char* Answer;
    } const Cases[] = {{"Major=0\r\nBuild=9", nullptr}, {"", nullptr}, {"Major=99", "No"}};
    for (const auto& Case : Cases) {
        Announce({}, Case.Numbers + "\r\n");
        if (Case.Answer)
            Answers.Click(Case.Answer);
        const auto Before = Answers.Seen().size();
        CheckReleasedVersion(&Owner);
        EXPECT_EQ(QTest::qWaitFor([&] { return Answers.Seen().size() > Before; }, 3000),
                  Case.Answer != nullptr);
    }
    Options->SetDatabaseHostName("server"); // with a database on a server, the user is only told
    Answers.Click("OK");
    CheckReleasedVersion(&Owner);
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return Answers.Last().find("сървърния компютър") != std::string::npos; }, 3000));
    Options->SetDatabaseHostName({});
}

TEST_F(NewVersions, CanBeHadWhereTheDatabaseDoesNotOpen)
{
    Module.MainDatabase.Disconnect();
    EXPECT_TRUE(GetReleaseInfoAddress().contains("/ver.ini?"));
}

TEST_F(NewVersions, WithoutAServerOnlyWhoAsksIsTold)
{
    Server.Fault = TUpdateServer::EFault::Missing;
    CheckReleasedVersion(&Owner);
    QTest::qWait(500);
    Answers.Click("OK");
    CheckNewVersion();
    EXPECT_TRUE(Answers.Seen().last().contains("Интернет връзката"));
}
