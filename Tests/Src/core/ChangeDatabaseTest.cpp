#include "Tests/Support/Pharmacy.h"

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
