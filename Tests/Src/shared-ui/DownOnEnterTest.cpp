#include "Src/shared-ui/lists/DownOnEnter.h"
#include "Platform/data/MemTable.h"
#include "Tests/Support/Keys.h"

#include <QApplication>
#include <QTest>

#include <gtest/gtest.h>

namespace {

class TLotsWindow : public TForm {
public:
    CONTROL(TGrid, dgrLots,
            {{"ID", "Партида", 6},
             {"COUNTED", "Намерени", 10, Editable()},
             {"PRICE", "Цена", 10, Editable()}});

    TLotsWindow() : TForm("Партиди") { Lay({{dgrLots}}); }
};

class EnterLeadsDown : public testing::Test {
protected:
    EnterLeadsDown()
    {
        Lots.Open();
        for (int ID = 1; ID <= 3; ++ID)
            Table.AppendRow({ID, 0, 0});
        Lots.First();
        Window.dgrLots->SetDataSet(&Lots);
        DownOnEnter(*Window.dgrLots);
        Window.show();
        Window.activateWindow();
        Window.dgrLots->setFocus();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
    }

    void Enter(const QStringList& Texts)
    {
        for (const QString& Text : Texts) {
            for (const QChar Letter : Text) // the first letter opens an editor for the others
                TypeText(QApplication::focusWidget(), Letter);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        }
    }
    QString Entered(const char* Field)
    {
        QMap<int, QString> Values;
        for (int Row = 0; Row < Lots.KnownRows(); ++Row)
            Values[Lots.Value(Row, "ID").toInt()] = Lots.Value(Row, Field).toString();
        return Values.values().join(' ');
    }

    TMemTable Table{
        {{"ID", TFieldType::Integer}, {"COUNTED", TFieldType::Integer}, {"PRICE", TFieldType::Integer}}};
    TDataSet& Lots = Table;
    TLotsWindow Window;
};

} // namespace

TEST_F(EnterLeadsDown, AlsoWhereTheListIsSortedByWhatIsTyped)
{
    for (const char* Field : {"COUNTED", "PRICE"}) {
        Window.dgrLots->SortBy(Field);
        Lots.First();
        Window.dgrLots->SetCurrentField(Field);
        Enter({"7", "8", "9"});
        EXPECT_EQ(Entered(Field), "7 8 9") << Field;
    }
    Window.dgrLots->SortBy("PRICE desc");
    Lots.First();
    Enter({"1", "2", "3"});
    EXPECT_EQ(Entered("PRICE"), "3 2 1");
}
