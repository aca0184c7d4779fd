#include "Platform/grid/Grid.h"
#include "Platform/data/MemTable.h"
#include "Platform/forms/Guard.h"
#include "Platform/grid/GridFooter.h"
#include "Platform/grid/GridSearch.h"
#include "Platform/grid/GridTable.h"
#include "Platform/values/Errors.h"
#include "Tests/Support/Keys.h"

#include <QApplication>
#include <QClipboard>
#include <QHeaderView>
#include <QLineEdit>
#include <QMenu>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QToolTip>

#include <gtest/gtest.h>

namespace {

class TGoodsWindow : public TForm {
public:
    CONTROL(TGrid, dgrGoods,
            {
                {"ID", "Код", 6},
                {"NAME", "Наименование", 30, Count("0 стоки|1 стока")},
                {"PRICE", "Цени|Продажна", 10, "0.00", Sum(), Editable()},
                {"QUANTITY", "Количество", 10, Editable()},
                {"KIND", "Вид", 12, PickList({{1, "Лекарства"}, {2, "Козметика"}}), Editable()},
                {"IS_ACTIVE", "Активна", 8, CheckBox(), Editable()},
            });
    CONTROL(QLineEdit, edOther);

    TGoodsWindow() : TForm("Стоки")
    {
        Lay({{dgrGoods}, {edOther}});
        resize(800, 400);
    }
};

class Grid : public testing::Test {
protected:
    Grid()
    {
        ShowFailure = [this](const EError& Error) {
            Said += Error.Message();
            QDialog Message; // takes the focus, as the real message does
            Message.show();
            EXPECT_TRUE(QTest::qWaitForWindowActive(&Message));
            Message.close();
            Window.activateWindow();
            EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
        };
        Goods.Open();
        Table.AppendRow({1, "Аспирин", Currency(3), 10, 1, "T"});
        Table.AppendRow({2, "Бебешки крем", Currency(5), 4, 2, "F"});
        Table.AppendRow({3, "Аналгин", Currency::FromString("2.5"), 7, 1, "T"});
        Table.AppendRow({4, "Витамин C", Currency(5), 0, 1, "T"});
        Goods.First();
        Lines.SetDataSet(&Goods);
        Window.show();
        Window.activateWindow();
        Lines.setFocus();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
    }
    ~Grid() override { ShowFailure = Before; }

    void Press(Qt::Key Key, Qt::KeyboardModifiers Modifiers = Qt::NoModifier)
    {
        QTest::keyClick(QApplication::focusWidget(), Key, Modifiers);
        QCoreApplication::processEvents();
    }
    void Type(const QString& Text)
    {
        for (QChar Letter : Text) // the first letter may open an editor for the others
            TypeText(QApplication::focusWidget(), Letter);
    }
    QPoint Place(int Row, const char* Field)
    {
        return QPoint(Lines.ColumnRect(Field).center().x(), Lines.rowViewportPosition(Row) + 5);
    }
    void Click(int Row, const char* Field)
    {
        QTest::mouseClick(Lines.viewport(), Qt::LeftButton, {}, Place(Row, Field));
    }
    void ClickTitle(const char* Field, Qt::KeyboardModifiers Modifiers = Qt::NoModifier)
    {
        QWidget* Titles = Lines.horizontalHeader()->viewport();
        QTest::mouseClick(Titles, Qt::LeftButton, Modifiers,
                          QPoint(Lines.ColumnRect(Field).center().x(), Titles->height() - 3));
    }
    QString Names()
    {
        QStringList Names;
        for (int Row = 0; Row < Goods.KnownRows(); ++Row)
            Names += Goods.Value(Row, "NAME").toString().left(2);
        return Names.join(' ');
    }

    TMemTable Table{{{"ID", TFieldType::Integer},
                     {"NAME", TFieldType::String, 20},
                     {"PRICE", TFieldType::Currency},
                     {"QUANTITY", TFieldType::Integer},
                     {"KIND", TFieldType::Integer},
                     {"IS_ACTIVE", TFieldType::String, 1}}};
    TDataSet& Goods = Table;
    TGoodsWindow Window;
    TGrid& Lines = *Window.dgrGoods;
    QStringList Said;
    std::function<void(const EError&)> Before = ShowFailure;
};

} // namespace

TEST_F(Grid, IsOnTheRowOfItsDataSet)
{
    Press(Qt::Key_Down);
    EXPECT_EQ(Goods.Row(), 1);
    Click(3, "NAME");
    EXPECT_EQ(Goods.Row(), 3);
    Press(Qt::Key_Home);
    Press(Qt::Key_Home, Qt::ControlModifier);
    EXPECT_EQ(Goods.Row(), 0);
    Goods.Locate("ID", 3);
    EXPECT_EQ(Lines.currentIndex().row(), 2);
    EXPECT_EQ(Lines.SelectedRows(), QList<int>{2});

    Goods.BeforeScroll = [] { throw EError("Първо запишете реда."); };
    Click(0, "NAME");
    Press(Qt::Key_Up);
    EXPECT_EQ(Said.size(), 2);
    EXPECT_EQ(Goods.Row(), 2);
    EXPECT_EQ(Lines.currentIndex().row(), 2);
    EXPECT_EQ(Lines.SelectedRows(), QList<int>{2});
    Goods.BeforeScroll = {};

    {
        THeldStill Still(Goods);
        Goods.Last();
        Goods.Delete();
        EXPECT_EQ(Lines.currentIndex().row(), 2);
    }
    EXPECT_EQ(Lines.model()->rowCount(), 3);
    EXPECT_EQ(Lines.currentIndex().row(), Goods.Row());
}

TEST_F(Grid, ShowsACutTextWholeUnderTheMouse)
{
    const auto Hint = [this](int Row) {
        QHelpEvent Resting(QEvent::ToolTip, Place(Row, "NAME"), {});
        QApplication::sendEvent(Lines.viewport(), &Resting);
        return QToolTip::text();
    };
    Lines.setColumnWidth(Lines.horizontalHeader()->logicalIndexAt(Place(0, "NAME").x()),
                         Lines.fontMetrics().horizontalAdvance("Бебешки кр"));
    EXPECT_EQ(Hint(0), "");
    EXPECT_TRUE(Hint(1).contains("Бебешки крем"));
}

TEST_F(Grid, SortsByClicksOnTitles)
{
    Goods.Locate("ID", 3);
    ClickTitle("PRICE");
    EXPECT_EQ(Names(), "Ан Ас Бе Ви");
    ClickTitle("PRICE");
    ClickTitle("NAME", Qt::ControlModifier);
    ClickTitle("NAME", Qt::ControlModifier);
    EXPECT_EQ(Lines.SortedBy(), "PRICE desc;NAME desc");
    EXPECT_EQ(Names(), "Ви Бе Ас Ан");
    EXPECT_EQ(Goods["ID"].AsInteger(), 3);
    EXPECT_EQ(Lines.currentIndex().row(), 3);

    QString Asked;
    Lines.OnSort = [&](const QString& OrderBy) { Asked = OrderBy; };
    Lines.Change("NAME", SortedBy("COALESCE(A.NAME, '')"));
    Lines.Change("ID", Sorted(false));
    ClickTitle("NAME");
    ClickTitle("KIND", Qt::ControlModifier);
    ClickTitle("ID");
    EXPECT_EQ(Asked, "COALESCE(A.NAME, ''), KIND");
}

TEST_F(Grid, FindsRowsByTyping)
{
    Lines.SetCurrentField("NAME");
    Goods.Last();
    Type("а");
    EXPECT_EQ(Goods["NAME"].AsString(), "Аспирин");
    Type("н");
    EXPECT_EQ(Goods["NAME"].AsString(), "Аналгин");
    Type("x"); // no row begins like this, so the letter isn't taken
    EXPECT_EQ(Lines.Search().Text(), "ан");
    Press(Qt::Key_Backspace);
    EXPECT_EQ(Lines.Search().Text(), "а");
    Press(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_EQ(Goods["NAME"].AsString(), "Аспирин");
    Press(Qt::Key_Escape);
    EXPECT_FALSE(Lines.Search().IsActive());
    EXPECT_TRUE(Window.isVisible());

    Type("в");
    Press(Qt::Key_Up);
    EXPECT_FALSE(Lines.Search().IsActive());

    TGridSearch::TimeOut = 20;
    Type("а");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Lines.Search().IsActive(); }));
    TGridSearch::TimeOut = 60000;
    Type("б");
    EXPECT_EQ(Goods["NAME"].AsString(), "Бебешки крем");
    Goods.Delete();
    EXPECT_FALSE(Lines.Search().IsActive()) << "another row has taken its place";
    Type("ви");
    EXPECT_EQ(Goods["NAME"].AsString(), "Витамин C");
}

// A timer may renew the rows while the user reads a message
// about his text. The toolkit still uses the editor afterwards.
TEST_F(Grid, AnEditorOutlivesTheMessageAboutItsText)
{
    Lines.SetCurrentField("QUANTITY");
    Type("abc");
    const QPointer<QWidget> Editor = QApplication::focusWidget();
    ShowFailure = [&](const EError& Error) {
        Said += Error.Message();
        Lines.reset();
        QTest::qWait(20);
        EXPECT_TRUE(Editor);
    };
    Window.edOther->setFocus();
    EXPECT_EQ(Said.size(), 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Editor; }));
}

TEST_F(Grid, EditsCellsThroughTheDataSet)
{
    Goods.BeforePost = [&] {
        if (Goods["QUANTITY"].AsInteger() > 100)
            throw EError("Няма толкова.");
    };
    Lines.SetCurrentField("PRICE");
    Type("2*1,5+1");
    Press(Qt::Key_Tab); // goes to the quantity
    Type("abc");
    Press(Qt::Key_Return);
    EXPECT_EQ(Said.size(), 1) << "a text is no quantity";
    auto* Refused = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    ASSERT_TRUE(Refused);
    EXPECT_EQ(Refused->selectedText(), "abc");
    Refused->removeEventFilter(Lines.itemDelegate()); // a second message would take the focus
    Lines.setFocus();
    Refused->installEventFilter(Lines.itemDelegate());
    EXPECT_TRUE(Refused->hasFocus());
    EXPECT_EQ(Refused->selectedText(), "abc");
    Press(Qt::Key_Escape);
    EXPECT_EQ(Goods["PRICE"].AsCurrency(), Currency(4));
    Type("500");
    Press(Qt::Key_Return);
    Press(Qt::Key_Escape); // the list of kinds
    Click(2, "NAME");
    EXPECT_EQ(Said.value(1), "Няма толкова.");
    EXPECT_EQ(Goods.Row(), 0);
    EXPECT_TRUE(Goods.IsEditing());

    Window.edOther->setFocus();
    EXPECT_TRUE(Lines.hasFocus()) << "a refused row holds the focus";
    Press(Qt::Key_Escape);
    EXPECT_EQ(Goods["PRICE"].AsCurrency(), Currency(3));
    EXPECT_FALSE(Goods.IsEditing());

    Lines.SetCurrentField("QUANTITY");
    Press(Qt::Key_F2);
    EXPECT_TRUE(Goods.IsEditing());
    Press(Qt::Key_Escape);
    EXPECT_FALSE(Goods.IsEditing()) << "nothing was changed";
    Type("8");
    Window.edOther->setFocus();
    EXPECT_FALSE(Goods.IsEditing());
    EXPECT_EQ(Goods["QUANTITY"].AsInteger(), 8);

    Lines.SetReadOnly(true);
    Lines.setFocus();
    QTest::mouseDClick(Lines.viewport(), Qt::LeftButton, {}, Place(0, "QUANTITY"));
    EXPECT_TRUE(Lines.hasFocus()) << "no editor opens where nothing can be changed";
}

TEST_F(Grid, TakesWhatIsTypedRightBehindEnterIntoTheNextCell)
{
    Lines.SetCurrentField("PRICE");
    Type("4");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return); // and no moment in between
    Type("12");
    Press(Qt::Key_Return);
    EXPECT_EQ(Goods["PRICE"].AsCurrency(), Currency(4));
    EXPECT_EQ(Goods["QUANTITY"].AsInteger(), 12);
}

TEST_F(Grid, TurnsCheckBoxesAndPicksFromLists)
{
    Click(1, "IS_ACTIVE");
    EXPECT_EQ(Goods["IS_ACTIVE"].AsString(), "T");
    EXPECT_FALSE(Goods.IsEditing());
    Press(Qt::Key_Space);
    EXPECT_EQ(Goods["IS_ACTIVE"].AsString(), "F");
    Lines.SetCurrentField("KIND");
    Press(Qt::Key_F2);
    Press(Qt::Key_Up);
    Press(Qt::Key_Return);
    EXPECT_EQ(Goods["KIND"].AsInteger(), 1);
    Goods.Edit();
    Goods["KIND"] = QVariant();
    Goods.Post();
    Press(Qt::Key_F2);
    Press(Qt::Key_Return);
    EXPECT_TRUE(Goods["KIND"].Value().isNull()) << "nobody chose one";
    Lines.SetReadOnly(true);
    Click(1, "IS_ACTIVE");
    EXPECT_EQ(Goods["IS_ACTIVE"].AsString(), "F");
}

TEST_F(Grid, KeepsWhatIsTypedWhenAnArrowLeavesTheRow)
{
    Lines.SetCurrentField("QUANTITY");
    for (const char* Text : {"71", "72"}) {
        Type(Text);
        Press(Qt::Key_Down);
    }
    EXPECT_EQ(Goods.Value(0, "QUANTITY"), 71);
    EXPECT_EQ(Goods.Value(1, "QUANTITY"), 72);
    EXPECT_EQ(Goods.Row(), 2);
    EXPECT_EQ(Window.focusWidget(), &Lines);
}

TEST_F(Grid, AddsAndDeletesRowsWhereAllowed)
{
    Goods.Last();
    Press(Qt::Key_Insert);
    Press(Qt::Key_Delete);
    Press(Qt::Key_Down);
    EXPECT_EQ(Goods.KnownRows(), 4);
    Lines.MayInsert = Lines.MayDelete = true;
    Press(Qt::Key_Down);
    Press(Qt::Key_Down);
    EXPECT_EQ(Goods.KnownRows(), 5);
    Press(Qt::Key_Up);
    EXPECT_EQ(Goods.KnownRows(), 4) << "nobody filled the new row";
    EXPECT_EQ(Goods["ID"].AsInteger(), 4);
    Press(Qt::Key_Insert);
    Lines.SetCurrentField("QUANTITY");
    Type("9");
    Press(Qt::Key_Return);
    Click(0, "NAME");
    EXPECT_EQ(Goods.Value(3, "QUANTITY"), 9);
    Press(Qt::Key_Delete);
    EXPECT_EQ(Names(), "Бе Ан  Ви");
    Press(Qt::Key_Down);
    Goods.BeforeScroll = [] { ADD_FAILURE() << "deleting moves to no other row"; };
    Press(Qt::Key_Delete);
    EXPECT_EQ(Goods.Row(), 1);
    EXPECT_EQ(Lines.currentIndex().row(), 1);
}

TEST_F(Grid, GoesOnWhenItsOnlyRowIsGivenUpWhileItIsEdited)
{
    Table.Clear();
    Lines.AppendRow();
    ASSERT_TRUE(QApplication::focusWidget() != &Lines) << "a cell is open";
    Goods.Cancel();
    Table.AppendRow({7, "Витамин C", Currency(5), 0, 1, "T"});
    Lines.SetCurrentField("QUANTITY");
    Type("9");
    Press(Qt::Key_Return);
    EXPECT_EQ(Goods["QUANTITY"].AsInteger(), 9);
    EXPECT_EQ(Said, QStringList());
}

TEST_F(Grid, TakesTheTextOfACellWhoseRowWasPostedMeanwhile)
{
    Lines.SetCurrentField("QUANTITY");
    Type("9");
    Goods.Post();
    Press(Qt::Key_Tab);
    Window.edOther->setFocus();
    EXPECT_EQ(Said, QStringList());
    EXPECT_EQ(Goods["QUANTITY"].AsInteger(), 9);
    EXPECT_FALSE(Goods.IsEditing());
}

TEST_F(Grid, WritesNothingIntoTheRowToWhichTheProgramGoesWhileACellIsOpen)
{
    Lines.SetCurrentField("QUANTITY");
    const int Next = Goods.Value(1, "QUANTITY").toInt();
    Type("99");
    Goods.Next();
    QCoreApplication::processEvents();
    EXPECT_EQ(Goods.Value(1, "QUANTITY").toInt(), Next);
    EXPECT_TRUE(Lines.hasFocus()) << "no cell is open";
    EXPECT_EQ(Said, QStringList());
}

TEST_F(Grid, SumsAndCounts)
{
    EXPECT_EQ(Lines.FooterCell(1).Text, "4 стоки");
    EXPECT_EQ(Lines.FooterCell(2).Text, "15,50");
    Goods.Edit();
    Goods["PRICE"] = Currency(10);
    EXPECT_EQ(Lines.FooterCell(2).Text, "22,50");
    Goods.Cancel();
    Goods.Delete();
    EXPECT_EQ(Lines.FooterCell(1).Text, "3 стоки");
    EXPECT_EQ(Lines.FooterCell(2).Text, "12,50");
    Lines.Change("QUANTITY", Sum());
    EXPECT_EQ(Lines.FooterCell(3).Text, "11");
    int Marked = 7;
    Lines.Change("KIND", FooterBy([&] { return QString("Избрани: %1").arg(Marked); }));
    EXPECT_EQ(Lines.FooterCell(4).Text, "Избрани: 7");
    Marked = 8;
    Lines.RenewFooter();
    EXPECT_EQ(Lines.FooterCell(4).Text, "Избрани: 8");
}

TEST_F(Grid, ShowsALongTotalOfTheLastColumnWhole)
{
    const QString Total = "Общо с ТО: -121,50";
    Lines.Change("KIND", FooterBy([] { return QString("2"); }));
    Lines.Change("IS_ACTIVE", FooterBy([&] { return Total; }));
    const QImage Footer = Lines.findChild<TGridFooter*>()->grab().toImage();
    const auto HasInk = [&](int X) {
        for (int Y = 2; Y < Footer.height(); ++Y)
            if (Footer.pixelColor(X, Y).lightness() < 128)
                return true;
        return false;
    };
    int Left = Lines.horizontalHeader()->sectionViewportPosition(5), Right = Footer.width() - 1;
    while (Left < Right && !HasInk(Left))
        ++Left;
    while (Left < Right && !HasInk(Right))
        --Right;
    EXPECT_NEAR(Right - Left + 1, QFontMetrics(Lines.FooterCell(5).Font).boundingRect(Total).width(), 3);
}

TEST_F(Grid, GrowsWithTheFont)
{
    const int Width = Lines.columnWidth(1), Height = Lines.rowHeight(0);
    QFont Large = Window.font();
    Large.setPixelSize(QFontInfo(Large).pixelSize() * 2);
    Window.setFont(Large);
    EXPECT_NEAR(Lines.columnWidth(1), Width * 2, Width / 5);
    EXPECT_GT(Lines.rowHeight(0), Height * 3 / 2);
}

TEST_F(Grid, KeepsItsLayout)
{
    Lines.horizontalHeader()->moveSection(2, 0);
    Lines.setColumnWidth(1, 300);
    Lines.SortBy("PRICE desc;NAME");
    QMenu Menu;
    Lines.FillColumnsMenu(Menu);
    Menu.actions()[3]->trigger(); // the quantity
    const QString Layout = Lines.SaveLayout();

    TGrid Newer(
        {{"NEW", "Нова", 7}, {"NAME", "Наименование", 10}, {"QUANTITY", "Количество", 5}, {"PRICE", "Цена"}});
    Newer.RestoreLayout(Layout + ";GONE desc");
    EXPECT_EQ(Newer.SortedBy(), "PRICE desc;NAME");
    EXPECT_TRUE(Newer.isColumnHidden(2));
    EXPECT_EQ(Newer.columnWidth(1), 300);
    EXPECT_EQ(Newer.SaveLayout().section('|', 0, 0).remove(QRegularExpression("=[^;]*")),
              "NEW;PRICE;NAME;QUANTITY");

    Menu.actions().last()->trigger();
    EXPECT_FALSE(Lines.isColumnHidden(3));
}

TEST_F(Grid, CopiesWhatIsSelected)
{
    const auto Copied = [this] {
        Press(Qt::Key_C, Qt::ControlModifier);
        return QApplication::clipboard()->text();
    };
    EXPECT_EQ(Copied(), "1\tАспирин\t3,00\t10\tЛекарства\tДа");
    Lines.SetSelect(TGrid::ESelect::Rows);
    Press(Qt::Key_Down, Qt::ShiftModifier);
    EXPECT_EQ(Copied().count('\n'), 1);
    Press(Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(Lines.SelectedRows().size(), 4);

    Lines.SetSelect(TGrid::ESelect::Cells);
    Lines.Change("QUANTITY", Hidden());
    Click(1, "PRICE");
    QTest::mouseClick(Lines.viewport(), Qt::LeftButton, Qt::ShiftModifier, Place(2, "KIND"));
    EXPECT_EQ(Copied(), "5,00\tКозметика\n2,50\tЛекарства");
    Press(Qt::Key_Space, Qt::ControlModifier);
    EXPECT_EQ(Copied(), "3,00\tЛекарства\n5,00\tКозметика\n2,50\tЛекарства\n5,00\tЛекарства");
}

TEST_F(Grid, SelectedRowsStaySoWhenTheyAreReadAnew)
{
    Goods.KeyFields = "ID";
    Lines.SetSelect(TGrid::ESelect::Rows);
    Click(1, "NAME");
    Press(Qt::Key_Down, Qt::ShiftModifier);
    EXPECT_EQ(Lines.SelectedRows(), (QList<int>{1, 2}));
    const auto ReadAnew = [this] {
        const THeldStill Still(Goods);
        Table.Clear();
        Table.AppendRow({2, "Бебешки крем", Currency(5), 4, 2, "F"});
        Table.AppendRow({5, "Валериан", Currency(2), 9, 1, "T"});
        Table.AppendRow({3, "Аналгин", Currency(3), 7, 1, "T"});
        Goods.Locate("ID", 3);
    };
    const auto Exported = [this] { return TGridTable(Lines, TGridTable::SelectionOrAll).RowCount(); };
    ReadAnew();
    EXPECT_EQ(Lines.SelectedRows(), (QList<int>{0, 2}));
    EXPECT_EQ(Exported(), 2) << "others have changed something";
    TAction("acChange", "", "", ReadAnew, &Window).trigger();
    EXPECT_EQ(Lines.SelectedRows(), (QList<int>{0, 2}));
    EXPECT_EQ(Exported(), 3) << "the user has done with them what he wanted";
}

namespace {

// A long list that counts how often each row was read from its source.
class TLongList : public TDataSet {
public:
    int KnownRows() const override { return static_cast<int>(Reads.size()); }
    bool HasMore() const override { return Reads.size() < 100000; }
    void Fetch(int Rows) override
    {
        const int Known = KnownRows();
        Reads.resize(qMax(Known, qMin(Rows, 100000)));
        for (int Row = Known; Row < KnownRows(); ++Row)
            ++Reads[Row];
        if (KnownRows() > Known && IsOpen())
            emit RowsFetched(Known, KnownRows() - 1);
    }
    QVariant Value(int Row, int Field) const override { return Field == 0 ? QVariant(Row + 1) : "Стока"; }

    std::vector<int> Reads;

protected:
    TFieldDefs DoOpen() override { return {{"ID", TFieldType::Integer}, {"NAME", TFieldType::String, 40}}; }
    void DoClose() override { Reads.clear(); }
};

} // namespace

TEST(LongGrid, ReadsRowsAsTheUserComesNearThem)
{
    TLongList List;
    TGrid Lines;
    Lines.resize(400, 600);
    Lines.SetDataSet(&List);
    List.Open();
    Lines.show();
    QCoreApplication::processEvents();
    EXPECT_EQ(Lines.Columns().size(), 2U) << "nothing was declared: all fields show";
    EXPECT_GE(List.KnownRows(), 30);
    EXPECT_LE(List.KnownRows(), 200);

    for (int Page = 0; Page < 20; ++Page)
        QTest::keyClick(&Lines, Qt::Key_PageDown);
    EXPECT_GT(List.Row(), 400);
    EXPECT_LE(List.KnownRows(), 1000);
    while (List.HasMore()) {
        Lines.verticalScrollBar()->setValue(Lines.verticalScrollBar()->maximum());
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(std::set<int>(List.Reads.begin(), List.Reads.end()), std::set<int>{1});
    QTest::keyClick(&Lines, Qt::Key_End);
    EXPECT_EQ(List.Row(), 99999);

    List.MoveTo(500);
    const int Place = Lines.rowViewportPosition(500);
    List.Refresh();
    EXPECT_EQ(Lines.currentIndex().row(), 500);
    EXPECT_EQ(Lines.rowViewportPosition(500), Place);
    EXPECT_LE(List.KnownRows(), 1000);
}

TEST(LongGrid, CountsWhenIdle)
{
    TLongList List;
    TGrid Lines({{"ID", "Код", 8, Count()}, {"NAME", "Наименование", 20}});
    Lines.SetDataSet(&List);
    Lines.show();
    List.Open();
    EXPECT_EQ(Lines.FooterCell(0).Text, "…");
    EXPECT_LE(List.KnownRows(), 200);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Lines.FooterCell(0).Text == "100000"; }));
}
