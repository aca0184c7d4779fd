#include "Library/messages/WaitForm.h"
#include "Src/maker/Maker.h"
#include "Src/maker/patches/AutoPatcher.h"
#include "Src/maker/patches/PatchConditions.h"
#include "Src/maker/patches/PatchList.h"
#include "Src/maker/patches/PatchXML.h"
#include "Tests/Peers/updates/PatchPacking.h"
#include "Tests/Src/maker/MakerFixture.h"
#include "Tests/Support/ImpatientUser.h"

#include <QApplication>
#include <QTimer>

class Patches : public TMakerTest {
protected:
    Patches()
    {
        General.SetcAutoPatcherUpdatesUrl(Server.Address() + "/patches");
        Change("CREATE TABLE PATCHED (ID INTEGER NOT NULL PRIMARY KEY, NAME VARCHAR(20))");
    }

    void Publish(const QString& Name, const QByteArray& Commands, const QByteArray& Sql = {},
                 const QByteArray& Attributes = {})
    {
        Server.Put("/patches/" + Name, PackPatch(Commands, Sql, Attributes));
    }
    static QByteArray Query(const char* Sql)
    {
        return QByteArray("<sql-query><query>") + Sql + "</query></sql-query>";
    }

    QStringList Published(const QByteArray& List)
    {
        Server.Put("/patches/updates.upd",
                   TUpdateServer::Pack({{"updates.xml", "<updates>" + List + "</updates>"}}));
        return FetchPatchList(General.cAutoPatcherUpdatesUrl(), "1.0.0.0", NoCacheQuery());
    }
    std::string Rows()
    {
        return There("SELECT LIST(ID || COALESCE(NAME, '')) FROM PATCHED").toString().toStdString();
    }
    std::string Outcome(const char* Patch)
    {
        Pharmacy.Transaction().Rollback();
        return FirstValue(Pharmacy.Transaction(),
                          "SELECT APPLIED || ' ' || ERROR FROM TVN_AUTO_PATCHER WHERE PATCH_NAME = :NAME",
                          {{"NAME", Patch}})
            .toString()
            .toStdString();
    }
};

TEST_F(Patches, OnlyThoseForThisVersionAreTakenUnlessAnotherMakesThemNeedless)
{
    EXPECT_EQ(Published(R"(<update name="old" min-version="9.0.0.0"><skips>good</skips></update>
                           <Update name=" late " max-version="1.0.0.0"/><update name="good"/>
                           <update name="newer" min-version="0.9.99.1"><skips> late </skips></update>)"),
              QStringList({"good", "newer"}));
    for (const char* Refused :
         {R"(<update name="../x"/>)", R"(<update name="a\b"/>)", R"(<update name=".."/>)",
          R"(<update name="good"/><update/>)", R"(<patch name="good"/>)"})
        EXPECT_THROW(Published(Refused), EError) << Refused;
    Server.Fault = TUpdateServer::EFault::ChangedByte;
    EXPECT_THROW(Published(R"(<update name="good"/>)"), EError);
}

TEST_F(Patches, VersionsAreComparedByNumbers)
{
    EXPECT_GT(CompareVersions("5.10.0.1", "5.9.0.1"), 0);
    EXPECT_LT(CompareVersions("5.10", "5.9"), 0);
    EXPECT_EQ(CompareVersions("5.1.0.0", "5.01.0.0"), 0);
}

TEST_F(Patches, AreTakenWhollyOrNotAtAllAndTheFailedOneIsOfferedAgain)
{
    Publish("good",
            Query("INSERT INTO PATCHED VALUES (1, 'a')") + Query("INSERT INTO PATCHED VALUES (2, 'b')"));
    Publish("bad", Query("INSERT INTO PATCHED VALUES (3, 'c')") +
                       "<set-env-vars><var name='PatchedSetting' value='x'/></set-env-vars>" +
                       Query("INSERT INTO PATCHED VALUES (1, 'd')"));
    Publish("future", "<dance/>", {}, "min_supported_version='2.0.0.0'");
    Publish("unknown", Query("INSERT INTO PATCHED VALUES (4, 'e')") + "<dance/>");
    Publish("kept",
            Query("INSERT INTO PATCHED VALUES (5, 'f')") + Query("INSERT INTO PATCHED VALUES (5, 'g')"), {},
            "rollback-datamodule-on-fail='False'");
    Publish("ending", Query("INSERT INTO PATCHED VALUES (6, 'h')") + Query("/* */ COMMIT"));
    const QStringList All{"good", "bad", "future", "unknown", "kept", "ending"};
    TAutoPatcher Patcher;
    EXPECT_EQ(Patcher.GetPendingUpdates(All), All);
    bool IsTold = false;
    QObject::connect(&Module.Events, &TDatabaseEvents::Happened, &Module,
                     [&](const QString& Name) { IsTold |= Name == "TVN2_UPDATE"; });
    Patcher.ApplyUpdates(All);
    EXPECT_EQ(Rows(), "1a,2b,5f");
    EXPECT_EQ(RowsOf("TVN_ENV_VARS WHERE VAR_NAME = 'PatchedSetting'"), 0);
    EXPECT_EQ(Outcome("good"), "T ");
    EXPECT_EQ(Outcome("future"), "T ");
    EXPECT_EQ(Outcome("unknown"), "F Unknown Node: dance");
    EXPECT_TRUE(QTest::qWaitFor([&] { return IsTold; }));
    IsTold = false;
    Patcher.ApplyUpdates({"kept"});
    EXPECT_TRUE(QTest::qWaitFor([&] { return IsTold; })) << "a part of it stays";
    EXPECT_EQ(TAutoPatcher().GetPendingUpdates(All), QStringList({"bad", "unknown", "kept", "ending"}));
}

TEST_F(Patches, WhoAgreesToOneThatFailsIsToldWhy)
{
    Publish("bad", "<dance/>");
    Published(R"(<update name="bad"/><update name="database-1.0.0-to-2.0.0"/>)");
    Answers.Click("Yes", "Желаете ли да ги приложите?");
    Answers.Click("OK", "bad: Unknown Node: dance");
    QObject Owner;
    CheckForPatches(&Owner);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Answers.Seen().size() == 2; }, 10000));
    EXPECT_FALSE(Answers.Seen().last().contains("database")) << "that comes only with its program";
}

TEST_F(Patches, OneChangedByteIsNeverUnpacked)
{
    Publish("good", Query("INSERT INTO PATCHED VALUES (1, 'a')"));
    Server.Fault = TUpdateServer::EFault::ChangedByte;
    TAutoPatcher().ApplyUpdates({"good"});
    EXPECT_EQ(Rows(), "");
    EXPECT_NE(Outcome("good").find("контролната си сума"), std::string::npos);
}

TEST_F(Patches, NoneFollowsOneThatTheUserHasGivenUp)
{
    Publish("first", Query("INSERT INTO PATCHED VALUES (1, 'a')"));
    Publish("second", Query("INSERT INTO PATCHED VALUES (2, 'b')"));
    Server.Fault = TUpdateServer::EFault::Silent;
    QTimer Impatience;
    Impatience.callOnTimeout([&] {
        if (auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
            Wait && Wait->acCancel->isVisible()) {
            Server.Fault = TUpdateServer::EFault::None;
            Wait->acCancel->Execute();
        }
    });
    Impatience.start(50);
    TAutoPatcher().ApplyUpdates({"first", "second"});
    EXPECT_EQ(Rows(), "");
    EXPECT_EQ(TAutoPatcher().GetPendingUpdates({"first", "second"}), QStringList({"first", "second"}));
}

TEST_F(Patches, ProgramThatNeverEndsIsGivenUpWithAllThatThePatchHasDone)
{
    Publish("first",
            Query("INSERT INTO PATCHED VALUES (1, 'a')") + "<exec><command>sleep 3</command></exec>");
    Publish("second", Query("INSERT INTO PATCHED VALUES (2, 'b')"));
    Pharmacy.Database().Disconnect();
    {
        const TImpatientUser User;
        TAutoPatcher().ApplyUpdates({"first", "second"});
    }
    Pharmacy.Database().ConnectLike(DM->MainDatabase);
    EXPECT_EQ(Rows(), "");
    EXPECT_EQ(Outcome("first"), "F Прекъснато е изпълнението на sleep 3");
}

TEST_F(Patches, CommandsFollowTheirConditionsAndVariables)
{
    Change(
        "INSERT INTO TVN_ENV_VARS (ID, VAR_NAME, VAR_VALUE) VALUES (GEN_ID(TVN_ENV_VARS_ID, 1), 'Owner', 'O''Hara')");
    const auto If = [](const char* Conditions, const char* Sql) {
        return QByteArray("<sql-query><conditions>") + Conditions + "</conditions><query>" + Sql +
               "</query></sql-query>";
    };
    Publish(
        "good",
        R"(<vars><v name="Owner" default="-"/><v name="CURRENT_VERSION" default="7"/></vars>)" +
            Query("INSERT INTO PATCHED VALUES (1, '%Owner%')") +
            If(R"(<grt left-expression="%CURRENT_VERSION%" right-expression="0.9.0.0" type="version-string">
                        <e left-expression="1" right-expression="2" type="integer"/></grt>)",
               "INSERT INTO PATCHED (ID) VALUES (2)") +
            If(R"(<e left-expression="a" right-expression="b"/>
                      <ne left-expression="True" right-expression="0" type="boolean"/>)",
               "INSERT INTO PATCHED (ID) VALUES (3)") +
            If("", "INSERT INTO PATCHED (ID) VALUES (4)") +
            "<sql-script><file>%UPDATE_TEMP_DIR%\\script.sql</file></sql-script>",
        "INSERT INTO PATCHED (ID) VALUES (5); -- five\nINSERT INTO PATCHED (ID) VALUES (6);");
    TAutoPatcher().ApplyUpdates({"good"});
    EXPECT_EQ(Outcome("good"), "T ");
    EXPECT_EQ(Rows(), "1O'Hara,3,4,5,6");
    const auto Document = TXMLDocument::FromText(
        R"(<c><conditions><grt left-expression="1" right-expression="0" type="boolean"/></conditions></c>)");
    EXPECT_THROW(CheckConditions(*Document.Root()), EError);
}

TEST_F(Patches, FilesGoBackWithTheDatabase)
{
    Folder.Write("old.txt", "old");
    const QByteArray Copy = "<copy-files><from>%UPDATE_TEMP_DIR%</from><destination-dir>" +
                            Folder.Path("").toUtf8() + "</destination-dir></copy-files>";
    Folder.Write("script.sql", "old");
    Publish("bad", Copy + Query("INSERT INTO NOWHERE VALUES (1)"), "new");
    TAutoPatcher().ApplyUpdates({"bad"});
    EXPECT_EQ(Folder.Read("script.sql"), "old");
    EXPECT_FALSE(QFile::exists(Folder.Path("descriptor.xml")));
    Publish("bad",
            Copy + "<exec><command>cp \"" + Folder.Path("script.sql").toUtf8() + "\" \"" +
                Folder.Path("copied").toUtf8() + "\"</command></exec>",
            "new");
    EXPECT_THROW(TAutoPatcher().ApplyUpdates({"bad"}), EError)
        << "the other till couldn't sell as long as it runs";
    Pharmacy.Database().Disconnect();
    TAutoPatcher().ApplyUpdates({"bad"});
    Pharmacy.Database().ConnectLike(DM->MainDatabase);
    EXPECT_EQ(Outcome("bad"), "T ");
    EXPECT_EQ(Folder.Read("copied"), "new");
}

TEST_F(Patches, ThatBrokeOffAreGivenUpUnlessSomebodyIsAtThem)
{
    Change("INSERT INTO TVN_AUTO_PATCHER VALUES ('broken', 'F', NULL, 'MARKED_STARTED')");
    {
        const TLastingLock Busy(lkPatches);
        SettleBrokenPatches();
        EXPECT_EQ(TAutoPatcher().GetPendingUpdates({"good"}), QStringList());
        EXPECT_EQ(Outcome("broken"), "F MARKED_STARTED");
    }
    SettleBrokenPatches();
    EXPECT_EQ(TAutoPatcher().GetPendingUpdates({"good", "broken"}), QStringList("good"));
    EXPECT_EQ(Outcome("broken"), "T MARKED_STARTED");
}
