#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Tests/Support/TestDatabase.h"

#include <gtest/gtest.h>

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
    Rows.SetFilter(Word("вит")); // at once: the search before is forgotten
    EXPECT_EQ(Names(), QStringList("Витамин"));
    QTest::qWait(50);
    EXPECT_EQ(Names(), QStringList("Витамин"));
    Rows.SetFilterSoon({});
    EXPECT_EQ(Names().size(), 4);
}

TEST_F(QuerySearch, KeepsToItsQuery)
{
    for (const QString Text : {"а", "ас", "асп", "ви", "ан", "и"}) {
        Rows.SetFilterSoon(Word(Text));
        QTest::qWait(Text.size() * 3); // some are stopped on their way
    }
    ASSERT_TRUE(Arrives());
    EXPECT_TRUE(QTest::qWaitFor([&] { return Names().size() == 4; }));
    Rows.SortBy("NAME");
    EXPECT_EQ(Names().first(), "Аналгин");

    Rows.SetFilterSoon(Word(QString("дълга").repeated(100))); // longer than the column
    ASSERT_TRUE(Arrives());
    EXPECT_EQ(Names(), QStringList());

    Rows.SetFilterSoon(Word("а"));
    Rows.Close();
    QTest::qWait(50);
    EXPECT_FALSE(Rows.IsOpen());
    Rows.Open();
    Rows.SetFilterSoon(Word("в")); // and ends with the search under way
}
