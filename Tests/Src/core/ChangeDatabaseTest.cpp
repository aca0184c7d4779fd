#include "Platform/db/DatabaseError.h"
#include "Tests/Support/Pharmacy.h"

#include <QSignalSpy>
#include <QTest>
#include <QTimer>

namespace {

class ChangingDatabase : public TPharmacyTest {
protected:
    bool TakesThere(TLock Lock)
    {
        const bool Taken = CallProcedure(Pharmacy.Transaction(), "SP_LOCK_RESOURCE",
                                         {{"ARESOURCE_ID", Lock}})["ALOCK_SUCCESS"] == "T";
        Pharmacy.Transaction().Commit();
        return Taken;
    }
};

} // namespace

TEST_F(ChangingDatabase, CommitsAllOrNothing)
{
    const QString Count = "SELECT COUNT(*) FROM ARTICLE_GROUP";
    const int Before = There(Count).toInt();
    const auto Add = [](const char* Name) {
        ExecSQL("INSERT INTO ARTICLE_GROUP (ID, NAME) VALUES (:ID, :NAME)",
                {{"ID", NextID("ARTICLE_GROUP_ID")}, {"NAME", Name}});
    };
    ChangeDatabase({lkArticles}, [&] {
        Add("една");
        ChangeDatabase({lkStock, lkArticles}, [&] { Add("две"); });
        EXPECT_EQ(There(Count), Before) << "the inner unit committed";
        EXPECT_FALSE(TakesThere(lkStock)) << "the inner unit's lock went before its commit";
    });
    EXPECT_EQ(There(Count), Before + 2);
    EXPECT_THROW(ChangeDatabase({lkArticles},
                                [&] {
                                    ChangeDatabase({}, [&] { Add("три"); });
                                    throw EError("не");
                                }),
                 EError);
    EXPECT_EQ(There(Count), Before + 2);
    EXPECT_EQ(GetQueryValue(Count), Before + 2);
    EXPECT_TRUE(TakesThere(lkArticles));
}

TEST_F(ChangingDatabase, AFailedPartLeavesTheRest)
{
    const auto Rename = [](int ID, const QString& Name) {
        ExecSQL("UPDATE ARTICLE_GROUP SET NAME = :NAME WHERE ID = :ID", {{"NAME", Name}, {"ID", ID}});
    };
    const QString Names =
        "SELECT LIST(NAME) FROM (SELECT NAME FROM ARTICLE_GROUP WHERE ID BETWEEN 1 AND 3 ORDER BY ID)";
    ChangeDatabase({}, [&] { Rename(1, "а"), Rename(2, "б"), Rename(3, "в"); });
    ChangeDatabase({}, [&] {
        Rename(1, "едно");
        const auto Part = [&] {
            Rename(2, "две");
            ChangeDatabase({}, [&] { Rename(3, "три"); });
            throw EError("не");
        };
        EXPECT_THROW(ChangeDatabase({}, Part), EError);
    });
    EXPECT_EQ(There(Names), "едно,б,в");
}

// Timers run while it waits, and may write.
TEST_F(ChangingDatabase, WhatStartsDuringTheWaitIsAUnitOfItsOwn)
{
    ASSERT_TRUE(TakesThere(lkSales));
    const QString Name = "SELECT NAME FROM ARTICLE_GROUP WHERE ID = 1";
    QTimer::singleShot(0, &Module, [&] {
        ChangeDatabase({lkStock},
                       [] { ExecSQL("UPDATE ARTICLE_GROUP SET NAME = 'от таймера' WHERE ID = 1"); });
        EXPECT_EQ(There(Name), "от таймера");
        EXPECT_FALSE(TakesThere(lkStock)) << "the lock belongs to the one that waits";
    });
    EXPECT_THROW(ChangeDatabase({lkStock, lkSales}, [] {}), ELocked);
    EXPECT_EQ(There(Name), "от таймера");
}

TEST_F(ChangingDatabase, OthersHearOfItWhenTheyCanSeeIt)
{
    TDatabaseEvents Events(Pharmacy.Database());
    QSignalSpy Heard(&Events, &TDatabaseEvents::Happened);
    Events.Listen({"INV_START"});
    QTest::qWait(50);
    ChangeDatabase({}, [&] {
        PostDatabaseEvent("INV_START");
        EXPECT_FALSE(Heard.wait(50));
    });
    EXPECT_TRUE(Heard.wait(2000));
}

TEST_F(ChangingDatabase, NothingIsSavedWhenTheConnectionIsLost)
{
    const QString Name = "SELECT NAME FROM ARTICLE_GROUP WHERE ID = 1";
    const QVariant Before = There(Name), Connection = GetQueryValue("SELECT CURRENT_CONNECTION FROM DUMMY");
    try {
        ChangeDatabase({lkSales}, [&] {
            ExecSQL("UPDATE ARTICLE_GROUP SET NAME = 'наполовина' WHERE ID = 1");
            Execute(Pharmacy.Transaction(), "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :ID",
                    {{"ID", Connection}});
            Pharmacy.Transaction().Commit();
        });
        ADD_FAILURE() << "told that it was saved";
    } catch (const EDatabaseError& Error) {
        EXPECT_TRUE(Error.IsConnectionLost()) << qPrintable(Error.ServerText());
    }
    EXPECT_EQ(There(Name), Before);
    EXPECT_TRUE(TakesThere(lkSales));
}

TEST_F(ChangingDatabase, ALockOfADeadWorkstationIsFree)
{
    TDatabase Third;
    Third.Connect(Pharmacy.Path());
    {
        TTransaction Transaction(Third);
        CallProcedure(Transaction, "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", lkSales}});
        Transaction.Commit();
    }
    EXPECT_FALSE(TakesThere(lkSales));
    Third.Disconnect(); // without releasing it
    bool Ran = false;
    ChangeDatabase({lkSales}, [&] { Ran = true; });
    EXPECT_TRUE(Ran);
}

TEST_F(ChangingDatabase, StopsWhenALockStaysHeld)
{
    ASSERT_TRUE(TakesThere(lkSales));
    bool Ran = false;
    EXPECT_THROW(ChangeDatabase({lkStock, lkSales}, [&] { Ran = true; }), ELocked);
    EXPECT_FALSE(Ran);
    EXPECT_TRUE(TakesThere(lkStock));
    EXPECT_FALSE(TakesThere(lkSales)) << "somebody else's lock was released";
}
