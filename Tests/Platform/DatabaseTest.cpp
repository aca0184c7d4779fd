#include "Platform/db/Database.h"
#include "Platform/data/MemTable.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/DatabaseEvents.h"
#include "Platform/db/DatabaseService.h"
#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"

#include <QScopeGuard>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>

#include <gmock/gmock-matchers.h>
#include <gtest/gtest.h>

#include <csignal>
#include <future>
#include <thread>

using testing::Test;

namespace {

class Database : public Test {
protected:
    Database()
    {
        First.Create(Path);
        ExecuteScript(Main, R"(
            CREATE TABLE GOODS (ID INTEGER NOT NULL PRIMARY KEY, NAME VARCHAR(60), PRICE NUMERIC(18,4), LEFT_QNT INTEGER,
                EXPIRES DATE, IS_ACTIVE CHAR(1), NOTE BLOB SUB_TYPE TEXT, PICTURE BLOB, RATE DOUBLE PRECISION,
                CHANGED TIMESTAMP);
        )");
        Main.Commit();
    }

    void AddGoods(int Count)
    {
        TStatement Insert(Main, "INSERT INTO GOODS (ID, NAME, PRICE) VALUES (:ID, :NAME, :PRICE)");
        for (int Id = 1; Id <= Count; ++Id) {
            Insert.Bind("ID", Id);
            Insert.Bind("NAME", QString("Стока %1").arg(Id, 4, 10, QChar('0')));
            Insert.Bind("PRICE", Currency(Id) / 4);
            Insert.Execute();
        }
        Main.Commit();
    }

    QTemporaryDir Folder;
    QString Path = Folder.filePath("test.fdb");
    TDatabase First;
    TTransaction Main{First};
};

} // namespace

TEST_F(Database, KeepsEveryKindOfValue)
{
    const QVariantList Row = {1,
                              "О'Хара „№5“",
                              Currency::FromString("-12.3456"),
                              7,
                              QDate(1999, 12, 31),
                              true,
                              QString("ред\n").repeated(20000),
                              QByteArray("\0\xFF", 2),
                              0.1,
                              QDateTime(QDate(2026, 12, 26), QTime(23, 59, 59, 123))};
    TStatement Insert(Main, "INSERT INTO GOODS VALUES (:A, :B, :C, :D, :E, :F, :G, :H, :I, :J)");
    for (int At = 0; At < Row.size(); ++At)
        Insert.Bind(At, Row[At]);
    Insert.Execute();
    Main.Commit();
    QVariantList Read = FirstRow(Main, "SELECT * FROM GOODS");
    EXPECT_EQ(Read[5], "T");
    Read[5] = true;
    EXPECT_EQ(Read, Row);

    Execute(Main, "UPDATE GOODS SET NAME = '', PRICE = 0, LEFT_QNT = NULL, EXPIRES = :NOTHING",
            {{"NOTHING", QDate()}});
    Read = FirstRow(Main, "SELECT NAME, PRICE, LEFT_QNT, EXPIRES FROM GOODS");
    EXPECT_FALSE(Read[0].isNull());
    EXPECT_FALSE(Read[1].isNull());
    EXPECT_TRUE(Read[2].isNull());
    EXPECT_TRUE(Read[3].isNull());

    // On this day summer time began at midnight, so the day has no 00:00.
    Execute(Main, "UPDATE GOODS SET CHANGED = '1991-03-31'");
    EXPECT_EQ(FirstValue(Main, "SELECT CHANGED FROM GOODS").toDate(), QDate(1991, 3, 31));
}

TEST_F(Database, FindsNamedParametersAndNothingElse)
{
    AddGoods(3);
    const QString Sql =
        "SELECT ID, ':A' --:B\n FROM GOODS /* :C */ WHERE (ID = :ID OR :ID IS NULL) AND ID <= :id + 0";
    EXPECT_EQ(FirstValue(Main, Sql, {{"Id", 2}}), 2);
    EXPECT_TRUE(FirstValue(Main, Sql).isNull());
    EXPECT_REFUSAL(FirstValue(Main, Sql, {{"B", 2}}), "Parameter not found");
    EXPECT_EQ(FirstValue(Main, "SELECT COUNT(*) FROM GOODS WHERE NAME = :N", {{"N", "x' OR '1'='1"}}), 0);
}

TEST_F(Database, RefusesParametersThatNoTextWouldFit)
{
    EXPECT_THROW(FirstValue(Main, "SELECT COUNT(*) FROM GOODS WHERE :GROUPS = ''"), EAssertion);
    EXPECT_EQ(FirstValue(Main, "SELECT COUNT(*) FROM GOODS WHERE CAST(:GROUPS AS VARCHAR(9)) <> ''",
                         {{"GROUPS", ",1,2,"}}),
              0);
}

TEST_F(Database, ACommitMayStandInAScriptButInNoTransactionOfAnother)
{
    for (int Round = 0; Round < 3; ++Round) {
        AddGoods(2);
        ExecuteScript(Main, "DELETE FROM GOODS WHERE ID = 1; COMMIT WORK; DELETE FROM GOODS; ROLLBACK;");
        EXPECT_EQ(FirstValue(Main, "SELECT LIST(ID) FROM GOODS").toString(), "2");
        ExecuteScript(Main, "DELETE FROM GOODS; COMMIT;");
    }
    AddGoods(1);
    TTransaction Unit(First);
    Main.HandOver(&Unit);
    Execute(Main, "DELETE FROM GOODS");
    EXPECT_REFUSAL(Execute(Main, "COMMIT"), "COMMIT и ROLLBACK не могат да се изпълнят");
    Main.HandOver(nullptr);
    Unit.Rollback();
    EXPECT_EQ(FirstValue(Main, "SELECT COUNT(*) FROM GOODS"), 1);
}

TEST_F(Database, RunsScriptsAndProcedures)
{
    ExecuteScript(Main, R"(
        -- a comment; with a semicolon
        INSERT INTO GOODS (ID, NAME) VALUES (1, 'a;b');
        SET TERM ^ ;
        CREATE PROCEDURE SP_TAKE (AID INTEGER, AQNT INTEGER) RETURNS (ARES CHAR(1), ALEFT INTEGER) AS
        BEGIN
            UPDATE GOODS SET LEFT_QNT = COALESCE(LEFT_QNT, 10) - :AQNT WHERE ID = :AID RETURNING LEFT_QNT INTO :ALEFT;
            ARES = IIF(ALEFT >= 0, 'T', 'F');
        END^
        SET TERM ; ^
    )");
    Main.Commit();
    const auto Outputs = CallProcedure(Main, "sp_take", {{"AQNT", 4}, {"AID", 1}});
    EXPECT_EQ(Outputs["ARES"], "T");
    EXPECT_EQ(Outputs["ALEFT"], 6);
    EXPECT_EQ(FirstValue(Main, "SELECT NAME FROM GOODS"), "a;b");
    EXPECT_REFUSAL(CallProcedure(Main, "SP_TAKE; DROP TABLE GOODS"), "Not a procedure name");
}

TEST_F(Database, KeepsTransactionsApart)
{
    AddGoods(300);
    TTransaction Reading(First, TTransaction::EWait::ReadOnly);
    TQuery Open(Reading, "SELECT ID FROM GOODS ORDER BY ID");
    Open.Open();
    TTransaction Other(First, TTransaction::EWait::NoWait);
    Execute(Main, "UPDATE GOODS SET NAME = 'x' WHERE ID = 1");
    EXPECT_NE(FirstValue(Other, "SELECT NAME FROM GOODS WHERE ID = 1"), "x");
    try {
        Execute(Other, "UPDATE GOODS SET NAME = 'y' WHERE ID = 1");
        ADD_FAILURE() << "two transactions changed one row";
    } catch (const EDatabaseError& Error) {
        EXPECT_TRUE(Error.IsConflict());
        EXPECT_EQ(Error.SqlCode(), -913);
    }
    Main.Commit();
    EXPECT_EQ(FirstValue(Other, "SELECT NAME FROM GOODS WHERE ID = 1"), "x");
    Execute(Main, "DELETE FROM GOODS");
    Main.Rollback();
    EXPECT_EQ(FirstValue(Main, "SELECT COUNT(*) FROM GOODS"), 300);
    EXPECT_EQ(Open.RowCount(), 300); // a list can be read on after the transaction has ended
}

// The engine keeps one that comes between two statements for what is called next.
TEST_F(Database, AStopHitsNothingBehindTheWorkItWasMeantFor)
{
    for (int Round = 0; Round < 10; ++Round) {
        FirstValue(Main, "SELECT 1 FROM RDB$DATABASE"); // begins a transaction
        const auto Work = std::async(std::launch::async, [this] {
            for (int Count = 0; Count < 1000; ++Count)
                First.Ping();
        });
        while (Work.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            First.CancelWork();
        First.TakeLateStop();
        ASSERT_NO_THROW(Main.Rollback()) << Round;
    }
}

TEST_F(Database, TwoMayStoreTheSameNewRowAtOnce)
{
    const QString Store = "UPDATE OR INSERT INTO GOODS (ID, NAME) VALUES (1, :NAME)";
    ExecuteScript(Main, "SET TERM ^; CREATE PROCEDURE SP_STORE (NAME VARCHAR(60)) AS BEGIN " + Store +
                            "; END^ SET TERM ;^");
    Main.Commit();
    TDatabase Second;
    Second.ConnectLike(First);
    for (const QString& Sql : {Store, QString("EXECUTE PROCEDURE SP_STORE(:NAME)")}) {
        Execute(Main, "DELETE FROM GOODS");
        Main.Commit();
        Execute(Main, Store, {{"NAME", "first"}});
        TTransaction Other(Second);
        Other.Start();
        std::jthread Committing([this] {
            QThread::msleep(200);
            Main.Commit();
        });
        Execute(Other, Sql, {{"NAME", "second"}});
        Other.Commit();
        Committing.join();
        EXPECT_EQ(FirstValue(Main, "SELECT LIST(NAME) FROM GOODS"), "second");
    }
    EXPECT_THROW(Execute(Main, "INSERT INTO GOODS (ID) VALUES (1)"), EDatabaseError);
}

TEST_F(Database, TellsWhoChangesWhatAnotherHasJustDeleted)
{
    ExecuteScript(Main, R"(
        SET TERM ^;
        CREATE PROCEDURE SP_DELETE (AID INTEGER) AS BEGIN DELETE FROM GOODS WHERE ID = :AID; END^
        SET TERM ;^
    )");
    Main.Commit();
    TDatabase Second;
    Second.ConnectLike(First);
    for (const QString Sql : {"DELETE FROM GOODS WHERE ID = 1", "UPDATE GOODS SET NAME = 'x' WHERE ID = 1",
                              "EXECUTE PROCEDURE SP_DELETE(1)"}) {
        Execute(Main, "INSERT INTO GOODS (ID) VALUES (1)");
        Main.Commit();
        Execute(Main, "DELETE FROM GOODS WHERE ID = 1");
        TTransaction Other(Second);
        Other.Start();
        std::jthread Committing([this] {
            QThread::msleep(200);
            Main.Commit();
        });
        try {
            Execute(Other, Sql);
            ADD_FAILURE() << Sql.toStdString();
        } catch (const EDatabaseError& Error) {
            EXPECT_EQ(Error.Message(), "Друга работна станция току-що изтри тези данни. Нищо не е записано.");
        }
    }
}

TEST_F(Database, TellsEventsOfOtherConnections)
{
    TDatabase Second;
    Second.Connect(Path);
    TTransaction There(Second);
    TDatabaseEvents Events(First);
    QSignalSpy Heard(&Events, &TDatabaseEvents::Happened);
    Events.Listen({"INV_START", "INV_END"});
    QTest::qWait(50);
    Execute(There, "EXECUTE BLOCK AS BEGIN POST_EVENT 'INV_END'; END");
    EXPECT_FALSE(Heard.wait(50)) << "told before the commit";
    There.Commit();
    ASSERT_TRUE(Heard.wait(2000));
    EXPECT_EQ(Heard[0][0], "INV_END");
    EXPECT_EQ(Heard[0][1], 1);
    Execute(There, "EXECUTE BLOCK AS BEGIN POST_EVENT 'INV_START'; END");
    There.Commit();
    ASSERT_TRUE(Heard.wait(2000));
    EXPECT_EQ(Heard[1][0], "INV_START");
}

TEST_F(Database, IsBackedUpAndRestored)
{
    AddGoods(10);
    TDatabaseService Service;
    QBuffer Saved;
    Saved.open(QIODevice::WriteOnly);
    qint64 Told = 0;
    Service.Backup(Path, Saved, [&](qint64 Bytes) { Told = Bytes; });
    EXPECT_EQ(Told, Saved.size());
    const auto Restore = [&](QByteArray Bytes, const QString& File) {
        QBuffer Source(&Bytes);
        Source.open(QIODevice::ReadOnly);
        Service.Restore(Source, File, TDatabaseService::EOldFile::Refuse);
    };
    Restore(Saved.data(), Folder.filePath("copy.fdb"));
    TDatabase Copy;
    Copy.Connect(Folder.filePath("copy.fdb"));
    TTransaction There(Copy);
    EXPECT_EQ(FirstValue(There, "SELECT COUNT(*) FROM GOODS"), 10);
    const auto Failure = [](const std::function<void()>& Work) {
        try {
            Work();
        } catch (const EDatabaseError& Error) {
            return Error.Message().section("\r\n", 0, 0).toStdString();
        }
        return std::string("nothing");
    };
    EXPECT_THAT(Failure([&] { Service.Backup(Folder.filePath("none.fdb"), Saved); }),
                testing::HasSubstr("не може да се отвори"));
    EXPECT_EQ(Failure([&] { Restore(QByteArray(9000, 'x'), Folder.filePath("other.fdb")); }),
              "Файлът не е архив на база данни.");
    EXPECT_THAT(Failure([&] { Restore(Saved.data(), Path); }), testing::HasSubstr("Вече има"));
    Service.SetForcedWrites(Path, true);
    EXPECT_EQ(FirstValue(Main, "SELECT MON$FORCED_WRITES FROM MON$DATABASE"), 1);
}

TEST_F(Database, IsRestoredByAProgramThatWasStartedInAFolderWithCyrillicLetters)
{
    QBuffer Saved;
    Saved.open(QIODevice::ReadWrite);
    TDatabaseService().Backup(Path, Saved);
    Saved.seek(0);
    const auto Back = qScopeGuard([Before = QDir::currentPath()] { QDir::setCurrent(Before); });
    ASSERT_TRUE(QDir(Folder.path()).mkdir("Изтеглени") && QDir::setCurrent(Folder.filePath("Изтеглени")));
    TDatabaseService().Restore(Saved, Folder.filePath("copy.fdb"), TDatabaseService::EOldFile::Refuse);
    TDatabase().Connect(Folder.filePath("copy.fdb"));
}

TEST_F(Database, ABackupThatBreaksOffHalfWayFailsAndLeavesNothing)
{
    AddGoods(10);
    QFile Damaged(Folder.filePath("damaged.fdb"));
    ASSERT_TRUE(QFile::copy(Path, Damaged.fileName()) && Damaged.open(QIODevice::ReadWrite));
    const int PageSize = FirstValue(Main, "SELECT MON$PAGE_SIZE FROM MON$DATABASE").toInt();
    const int Rows = FirstValue(Main, R"(SELECT MIN(P.RDB$PAGE_NUMBER)
                                         FROM RDB$PAGES P
                                         JOIN RDB$RELATIONS R USING (RDB$RELATION_ID)
                                         WHERE R.RDB$RELATION_NAME = 'GOODS' AND P.RDB$PAGE_TYPE = 4)")
                         .toInt();
    Damaged.seek(qint64(Rows) * PageSize);
    Damaged.write(QByteArray(PageSize, 0));
    Damaged.close();
    QBuffer Saved;
    Saved.open(QIODevice::WriteOnly);
    EXPECT_THROW(TDatabaseService().Backup(Damaged.fileName(), Saved), EDatabaseError);
    EXPECT_THAT(QDir(Folder.path()).entryList({"damaged*"}), testing::ElementsAre("damaged.fdb"));
}

// Otherwise the library would end the connection at Ctrl+C, and the program would go on without it.
TEST_F(Database, LeavesTheEndOfTheProgramToTheProgram)
{
    for (const int Signal : {SIGINT, SIGTERM})
        EXPECT_EQ(std::signal(Signal, SIG_DFL), SIG_DFL);
}

TEST_F(Database, SaysWhatTheUserCanDo)
{
    QFile Text(Folder.filePath("text.fdb"));
    ASSERT_TRUE(Text.open(QIODevice::WriteOnly));
    Text.write(QByteArray("no database").repeated(1000));
    Text.close();
    const struct {
        QString Path;
        const char* Said;
    } Cases[] = {{Folder.filePath("none.fdb"), "не може да се отвори"},
                 {Text.fileName(), "не е база данни"},
                 {"127.0.0.1/1:/none.fdb", "Няма връзка със сървъра"}};
    for (const auto& Case : Cases)
        try {
            TDatabase Other;
            Other.Connect(Case.Path);
            ADD_FAILURE() << "connected to " << qPrintable(Case.Path);
        } catch (const EDatabaseError& Error) {
            EXPECT_TRUE(Error.Message().contains(Case.Said)) << qPrintable(Error.Message());
        }
}

TEST_F(Database, QueryReadsAsItIsRead)
{
    AddGoods(1000);
    TQuery Goods(Main, "SELECT ID, NAME, PRICE FROM GOODS WHERE ID >= :FIRST ORDER BY ID");
    Goods.SetParam("FIRST", 1);
    Goods.Open();
    EXPECT_LE(Goods.KnownRows(), 1);
    ASSERT_TRUE(Goods.Locate("NAME", "Стока 05", TDataSet::PartialKey));
    EXPECT_EQ(Goods["ID"].AsInteger(), 500);
    EXPECT_EQ(Goods["PRICE"].AsCurrency(), Currency(125));
    EXPECT_EQ(Goods.KnownRows(), 500);
    EXPECT_FALSE(Goods.Locate("ID", 5000));
    EXPECT_EQ(Goods["ID"].AsInteger(), 500);

    Goods.KeyFields = "ID";
    Goods.SetParam("FIRST", 200);
    Goods.Refresh();
    EXPECT_EQ(Goods["ID"].AsInteger(), 500);
    EXPECT_EQ(Goods.Row(), 300);

    int Count = 0;
    for (Goods.First(); !Goods.IsEof(); Goods.Next())
        ++Count;
    EXPECT_EQ(Count, 801);
}

TEST_F(Database, QueryIsPutInAnotherOrder)
{
    AddGoods(20);
    TQuery Goods(Main,
                 "SELECT ID, 'ORDER BY' FROM GOODS WHERE ID IN (SELECT FIRST 9 ID FROM GOODS ORDER BY ID)");
    Goods.KeyFields = "ID";
    Goods.SortBy("ID desc");
    Goods.Open();
    EXPECT_EQ(Goods["ID"].AsInteger(), 9);
    Goods.Next();
    Goods.SortBy("MOD(ID, 2);ID");
    EXPECT_EQ(Goods.Row(), 3);
    EXPECT_EQ(Goods["ID"].AsInteger(), 8);
    EXPECT_EQ(Goods.Sql().count("ORDER BY"), 3);
}

TEST_F(Database, QueryWritesThroughItsOwnStatements)
{
    AddGoods(3);
    TQuery Goods(Main, "SELECT ID, NAME FROM GOODS ORDER BY ID");
    Goods.InsertSql = "INSERT INTO GOODS (ID, NAME) VALUES (:ID, :NAME)";
    Goods.UpdateSql = "UPDATE GOODS SET ID = :ID, NAME = :NAME WHERE ID = :OLD_ID";
    Goods.DeleteSql = "DELETE FROM GOODS WHERE ID = :ID";
    Goods.Open();
    Goods.Next();
    Goods.Edit();
    Goods["ID"] = 20;
    Goods.Next(); // moving to another row stores this one
    EXPECT_EQ(FirstValue(Main, "SELECT NAME FROM GOODS WHERE ID = 20"), "Стока 0002");
    Goods.Append();
    Goods["ID"] = 1;
    EXPECT_THROW(Goods.Post(), EDatabaseError); // the key exists already, so the row is still being edited
    EXPECT_TRUE(Goods.IsEditing());
    Goods["ID"] = 4;
    Goods.Post();
    Goods.First();
    Goods.Edit();
    Goods["NAME"] = "отказано";
    Goods.Cancel();
    EXPECT_EQ(Goods["NAME"].AsString(), "Стока 0001");
    Goods.Delete();
    EXPECT_EQ(Goods["ID"].AsInteger(), 20);
    EXPECT_EQ(FirstValue(Main, "SELECT LIST(ID) FROM GOODS").toString(), "20,3,4");
}

TEST(MemTable, KeepsItsOrderAndItsPlace)
{
    TMemTable Table({{"NAME", TFieldType::String, 5}, {"PRICE", TFieldType::Currency}});
    Table.Open();
    Table.AppendRow({"Ябълка", Currency(3)}); // cut to the column's size
    Table.AppendRow({"б", Currency(1)});
    Table.AppendRow({"А", Currency(3)});
    TDataSet& Shown = Table;
    ASSERT_TRUE(Table.Locate("NAME", "Ябълк"));
    Table.SortBy("PRICE desc;NAME");
    EXPECT_EQ(Shown.Row(), 1);
    EXPECT_EQ(Table["NAME"].AsString(), "Ябълк");
    Table.Edit();
    Table["PRICE"] = "0,5";
    Table.Post();
    EXPECT_EQ(Shown.Row(), 2);

    Table.BeforePost = [&] {
        if (Table["NAME"].IsNull())
            throw EAbort();
    };
    Table.Insert();
    EXPECT_EQ(Shown.RowCount(), 4);
    EXPECT_THROW(Table.First(), EAbort);
    Table.Cancel();
    EXPECT_EQ(Shown.RowCount(), 3);
    EXPECT_EQ(Table["NAME"].AsString(), "Ябълк");
}

TEST(MemTable, GivesAllRowsToWhoWorksOnThem)
{
    TMemTable Table({{"ID", TFieldType::Integer}, {"MARK", TFieldType::Integer}});
    Table.Open();
    for (const int ID : {1, 2, 3, 4})
        Table.AppendRow({ID, 0});
    const auto All = [&](const char* Field) {
        QString Text;
        for (const auto& Row : Table.Rows())
            Text += Row[Field].toString();
        return Text;
    };
    Table.SortBy("MARK;ID desc");
    Table.SetFilter({{{"ID"}, EIs::Above, 1}});
    Table.Locate("ID", 3);
    Table.ChangeShown([&] { // the marked row moves to the end
        Table.Edit();
        Table["MARK"] = 1 + Table["MARK"].AsInteger();
    });
    EXPECT_EQ(All("ID"), "1234");
    EXPECT_EQ(All("MARK"), "0111");
    EXPECT_EQ(Table.Current()["ID"], 3);
}

// If the old scheme was offered, a false server could ask for it and get at the password.
TEST(Login, OffersNoServerTheOldScheme)
{
    QTcpServer Server;
    ASSERT_TRUE(Server.listen(QHostAddress::LocalHost));
    const QString Address = QString("127.0.0.1/%1").arg(Server.serverPort());
    for (const std::function<void()>& LogIn :
         {std::function<void()>([&] { TDatabase().Connect(Address + ":x", "SYSDBA", "secret"); }),
          std::function<void()>(
              [&] { TDatabaseService(Address, "SYSDBA", "secret").SetForcedWrites("x", true); })}) {
        auto Login = std::async(std::launch::async, LogIn);
        ASSERT_TRUE(Server.waitForNewConnection(10000));
        const std::unique_ptr<QTcpSocket> Client(Server.nextPendingConnection());
        ASSERT_TRUE(Client->waitForReadyRead(10000));
        const QByteArray Greeting = Client->readAll();
        EXPECT_TRUE(Greeting.contains("Srp256"));
        EXPECT_FALSE(Greeting.contains("Legacy"));
        Client->abort();
        EXPECT_THROW(Login.get(), EDatabaseError);
    }
}
