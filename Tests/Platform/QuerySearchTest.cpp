#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Tests/Support/TestDatabase.h"

#include <gtest/gtest.h>

#include <QElapsedTimer>
#include <QTest>

namespace {

class QuerySearch : public testing::Test {
protected:
    QuerySearch()
    {
        for (const char* Name : {"Аспирин", "Бебе аспирин", "Витамин", "Аналгин"})
            Execute(Pharmacy.Transaction(),
                    "INSERT INTO PRODUCER (ID, NAME) VALUES (9000 + NEXT VALUE FOR PRODUCER_ID, :NAME)",
                    {{"NAME", Name}});
        Pharmacy.Transaction().Commit();
        Rows.KeyFields = "ID";
        Rows.Open();
    }

    static TRowFilter Word(const QString& Text)
    {
        return {{{"NAME"}, EIs::Containing, Text, false, {"NAME"}}};
    }
    QStringList Names()
    {
        QStringList Result;
        for (int Row = 0, End = Rows.RowCount(); Row < End; ++Row)
            Result += Rows.Value(Row, "NAME").toString();
        return Result;
    }
    bool Arrives()
    {
        return QTest::qWaitFor([&] { return !Rows.IsFiltering(); });
    }

    TTestDatabase Pharmacy;
    TQuery Rows{Pharmacy.Transaction(), "SELECT ID, NAME FROM PRODUCER WHERE ID > 9000 ORDER BY NAME DESC"};
};

} // namespace

TEST_F(QuerySearch, BringsTheRowsOfTheLastFilterWhenTheyAreFound)
{
    Rows.SetFilterSoon(Word("вит"));
    Rows.SetFilterSoon(Word("асп"));
    EXPECT_TRUE(Rows.IsFiltering());
    EXPECT_EQ(Names().size(), 4) << "until then the list stays";
    ASSERT_TRUE(Arrives());
    EXPECT_EQ(Names().first(), "Аспирин") << "what begins so comes first, and at once";
    EXPECT_TRUE(QTest::qWaitFor([&] { return Names() == QStringList({"Аспирин", "Бебе аспирин"}); }));

    Rows.SetFilterSoon(Word("ан"));
    Rows.SetFilter(Word("вит")); // searches at once, and cancels the search before
    EXPECT_EQ(Names(), QStringList("Витамин"));
    QTest::qWait(50);
    EXPECT_EQ(Names(), QStringList("Витамин"));
    Rows.SetFilterSoon({});
    EXPECT_TRUE(QTest::qWaitFor([&] { return Names().size() == 4; }));
    EXPECT_EQ(Rows["NAME"].AsString(), "Витамин") << "stays where it was";
}

TEST_F(QuerySearch, KeepsToItsQuery)
{
    for (const QString Text : {"а", "ас", "асп", "ви", "ан", "и"}) {
        Rows.SetFilterSoon(Word(Text));
        QTest::qWait(Text.size() * 3); // cancels some of the searches
    }
    ASSERT_TRUE(Arrives());
    EXPECT_TRUE(QTest::qWaitFor([&] { return Names().size() == 4; }));
    Rows.SortBy("NAME");
    EXPECT_EQ(Names().first(), "Аналгин");

    Rows.SetFilterSoon(Word(QString("дълга").repeated(100))); // a text longer than the column
    ASSERT_TRUE(Arrives());
    EXPECT_EQ(Names(), QStringList());

    Rows.SetFilterSoon(Word("а"));
    Rows.Close();
    QTest::qWait(50);
    EXPECT_FALSE(Rows.IsOpen());
    Rows.Open();
    Rows.SetFilterSoon(Word("в")); // the test ends while this search is running
}

TEST_F(QuerySearch, LetsGoOfTheDatabase)
{
    Rows.SetFilterSoon(Word("асп"));
    ASSERT_TRUE(Arrives());
    Pharmacy.Database().Disconnect();
    TDatabase Last;
    Last.Connect(Pharmacy.Path());
    TTransaction Transaction(Last);
    EXPECT_EQ(FirstValue(Transaction, "SELECT COUNT(*) FROM MON$ATTACHMENTS WHERE MON$SYSTEM_FLAG = 0"), 1);

    QElapsedTimer Clock;
    Clock.start();
    {
        TBackgroundSelect Search(Last);
        Search.Start("SELECT COUNT(*) FROM RDB$FIELDS A, RDB$FIELDS B, RDB$TYPES C", {}); // takes minutes
    }
    EXPECT_LT(Clock.elapsed(), 5000) << "a search that is still connecting can be given up, too";
}

// If a column is a SELECT of its own, the other columns must still use their indexes, and it mustn't be
// computed for rows that are left out.
TEST_F(QuerySearch, ComparesWithinSelectsThatReckon)
{
    const QString Length = "(SELECT COUNT(*) FROM RDB$DATABASE WHERE P.ID > 0)";
    for (const QString& Sql : {
             "SELECT P.ID, P.NAME AS NAME, " + Length +
                 " * 2 TWO FROM PRODUCER P WHERE P.ID > 9000 OR P.ID = 0",
             "SELECT P.ID, P.NAME, " + Length + " * 2 TWO FROM PRODUCER P ORDER BY P.NAME",
             "SELECT P.ID, P.NAME, SUM(" + Length + ") * 2 TWO FROM PRODUCER P GROUP BY 1, 2",
         }) {
        TQuery Reckoning(Pharmacy.Transaction(), Sql);
        Reckoning.Open();
        Reckoning.SetFilter(
            {{{"NAME"}, EIs::Containing, "АСПИРИН", false, {"NAME"}}, {{"TWO"}, EIs::AtLeast, 2}});
        ASSERT_EQ(Reckoning.RowCount(), 2) << Sql.toStdString();
        EXPECT_EQ(Reckoning.Value(0, "NAME"), "Аспирин");
        EXPECT_EQ(Reckoning.Value(1, "TWO"), 2);
        Reckoning.SetFilter({{{"TWO"}, EIs::Above, 2}});
        EXPECT_TRUE(Reckoning.IsEmpty());
    }
}
