#include "Library/DVObjectDataSet/ObjectView.h"
#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridFilter.h"
#include "Platform/values/Published.h"

#include <QDate>

#include <gtest/gtest.h>

class TSoldLine : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(QString, Name)
    PUBLISHED(int, Quantity)
    PUBLISHED(Currency, Price)
    PUBLISHED(QDate, Expires)

public:
    Currency Total() const { return Price() * Quantity(); }
};

namespace {

using TLines = TObjectList<TSoldLine>;

class ObjectView : public testing::Test {
protected:
    ObjectView()
    {
        Add("Валидол", 1, 3);
        Add("аналгин", 2, 5);
        Add("Бисептол", 3, 4);
        Add("Аналгин", 2, 1);
        View.Refresh();
    }

    void Add(const QString& Name, int Quantity, Currency Price)
    {
        TSoldLine& Line = Lines.Add();
        Line.SetName(Name);
        Line.SetQuantity(Quantity);
        Line.SetPrice(Price);
    }

    QString Shown() const
    {
        QStringList Names;
        for (int Row = 0; Row < Grid.model()->rowCount(); ++Row)
            Names += Grid.model()->index(Row, 0).data().toString();
        return Names.join(' ');
    }

    QString Kept() const
    {
        QStringList Names;
        for (const TSoldLine& Line : Lines)
            Names += Line.Name();
        return Names.join(' ');
    }

    TLines Lines{{
        {"NAME", "Name", 10},
        {"QUANTITY", "Quantity"},
        {"PRICE", "Price"},
        {"EXPIRES", "Expires"},
        {"TOTAL", &TSoldLine::Total},
    }};
    TGrid Grid{{{"NAME", "Наименование", 40}}};
    TObjectView& View = ShowObjects(Grid, Lines);
};

} // namespace

TEST_F(ObjectView, TellsNoValueFromZero)
{
    TLines Discounts{{{"DISCOUNT", [](const TSoldLine& Line) {
                           return Line.Quantity() > 1 ? std::optional(Line.Quantity() - 2) : std::nullopt;
                       }}}};
    for (const int Quantity : {2, 1})
        Discounts.Add().SetQuantity(Quantity);
    View.Open(Discounts);
    EXPECT_EQ(View.Value(0, "DISCOUNT"), 0);
    EXPECT_TRUE(View.Value(1, "DISCOUNT").isNull());
    View.SortBy("DISCOUNT");
    EXPECT_TRUE(View.Value(0, "DISCOUNT").isNull());
}

TEST_F(ObjectView, IsNarrowedByWhatIsTypedWithinItsOwnFilter)
{
    Grid.Filter().SetText("Name", "аналгин");
    Grid.Filter().Apply();
    EXPECT_EQ(Shown(), "аналгин Аналгин");
    View.SetFilter("Price > 2");
    View.SetFiltered(true);
    EXPECT_EQ(Shown(), "аналгин");
    Grid.Filter().Clear();
    EXPECT_EQ(Shown(), "Валидол аналгин Бисептол");
    Grid.AddColumn({"PRICE", "Цена", 10});
    for (const char* Price : {"5,00", "5", "5.0"}) {
        Grid.Filter().SetText("PRICE", Price);
        Grid.Filter().Apply();
        EXPECT_EQ(Shown(), "аналгин") << Price;
    }
}

TEST_F(ObjectView, ShowsObjectsAsTypedColumns)
{
    Lines[2].SetName("Бисептол сироп");
    Lines[2].SetExpires(QDate(2027, 5, 1));
    EXPECT_EQ(View.Value(2, "NAME"), "Бисептол с");
    EXPECT_EQ(View.Value(2, "TOTAL"), Currency(12));
    EXPECT_EQ(View.Value(2, "EXPIRES"), QDate(2027, 5, 1));
    EXPECT_TRUE(View.Value(1, "EXPIRES").isNull());
    EXPECT_TRUE(View.Value(99, "NAME").isNull());
}

TEST_F(ObjectView, SortsAsTheLocaleDoes)
{
    Lines[0].SetExpires(QDate(2027, 1, 1));
    Lines[2].SetExpires(QDate(2026, 12, 31));
    const std::pair<QString, QString> Cases[] = {
        {"NAME", "аналгин Аналгин Бисептол Валидол"},
        {"NAME DESC", "Валидол Бисептол Аналгин аналгин"},
        {"QUANTITY DESC;PRICE", "Бисептол Аналгин аналгин Валидол"},
        {"QUANTITY", "Валидол аналгин Аналгин Бисептол"}, // equal rows keep their order
        {"TOTAL", "Аналгин Валидол аналгин Бисептол"},
        {"EXPIRES", "аналгин Аналгин Бисептол Валидол"},
        {"", "Валидол аналгин Бисептол Аналгин"},
    };
    for (const auto& [Fields, Order] : Cases) {
        View.SetIndexFieldNames(Fields);
        EXPECT_EQ(Shown(), Order) << Fields.toStdString();
    }
}

TEST_F(ObjectView, FiltersByAnExpression)
{
    const std::pair<QString, QString> Cases[] = {
        {"QUANTITY = 2", "аналгин Аналгин"},
        {"(PRICE >= 3) AND (NAME LIKE '%л')", "Валидол Бисептол"},
        {"TOTAL BETWEEN 3 AND 10", "Валидол аналгин"},
        {"NAME IN ('Аналгин', 'Валидол')", "Валидол Аналгин"},
        {"QUANTITY > 5", ""},
    };
    for (const auto& [Text, Passed] : Cases) {
        View.SetFilter(Text);
        EXPECT_EQ(View.RowCount(), 4) << "a new filter waits to be switched on";
        View.SetFiltered(true);
        EXPECT_EQ(Shown(), Passed) << Text.toStdString();
    }
    View.SetFilter("");
    EXPECT_THROW(View.SetFiltered(true), EObjectFilterView);
    EXPECT_EQ(View.RowCount(), 4);
}

TEST_F(ObjectView, EditsReachTheObjectsWhileSortedAndFiltered)
{
    View.SetFilter("QUANTITY >= 2");
    View.SetFiltered(true);
    View.SetIndexFieldNames("NAME");
    ASSERT_EQ(Shown(), "аналгин Аналгин Бисептол");

    View.First();
    View.Edit();
    View["NAME"] = "Яхния";
    EXPECT_EQ(Lines[1].Name(), "Яхния");
    View.Post();
    EXPECT_EQ(Shown(), "Аналгин Бисептол Яхния");
    EXPECT_EQ(View["NAME"].AsString(), "Яхния") << "the cursor goes with the row";

    View.Edit();
    View["QUANTITY"] = 1;
    View.Post();
    EXPECT_EQ(Shown(), "Аналгин Бисептол") << "a row that no longer passes is gone";

    View.Last();
    View.Insert();
    View["NAME"] = "Витамин";
    EXPECT_EQ(Shown(), "Аналгин Витамин Бисептол");
    View["QUANTITY"] = 9;
    View.Post();
    EXPECT_EQ(Shown(), "Аналгин Бисептол Витамин");
    EXPECT_EQ(Kept(), "Валидол Яхния Витамин Бисептол Аналгин");

    View.Append();
    EXPECT_EQ(Lines.Count(), 6);
    View.Cancel();
    EXPECT_EQ(Shown(), "Аналгин Бисептол Витамин");

    View.First();
    View.Delete();
    EXPECT_EQ(Shown(), "Бисептол Витамин");
    EXPECT_EQ(Kept(), "Валидол Яхния Витамин Бисептол");
}

TEST_F(ObjectView, CancelTakesBackWhatWasTypedAndClosingKeepsIt)
{
    View.Edit();
    View["QUANTITY"] = 5;
    View["QUANTITY"] = 6;
    View["NAME"] = QVariant();
    EXPECT_EQ(Lines[0].Name(), "");
    View.Cancel();
    EXPECT_EQ(Lines[0].Name(), "Валидол");
    EXPECT_EQ(Lines[0].Quantity(), 1);

    View.Edit();
    View["QUANTITY"] = 7;
    View.Close();
    EXPECT_EQ(Lines[0].Quantity(), 7);
}

TEST_F(ObjectView, LocatesRows)
{
    EXPECT_TRUE(View.Locate("QUANTITY;PRICE", {2, 1}));
    EXPECT_EQ(View.Row(), 3);
    EXPECT_TRUE(View.Locate("NAME", "БИС", TDataSet::CaseInsensitive | TDataSet::PartialKey));
    EXPECT_EQ(View.Row(), 2);
    EXPECT_FALSE(View.Locate("NAME", "Бис"));
    EXPECT_EQ(View.Row(), 2);
}

TEST_F(ObjectView, FollowsWhatTheDocumentDoes)
{
    View.Last();
    Grid.SortBy("NAME");
    EXPECT_EQ(View.Row(), 1) << "a click on a title keeps the current row";
    Lines.Take(0);
    EXPECT_TRUE(View.Value(1, "NAME").isNull()) << "a row was dropped without a word";
    Add("Ацетизал", 1, 1);
    View.Last();
    View.Refresh();
    EXPECT_EQ(Shown(), "аналгин Аналгин Ацетизал Бисептол");
    EXPECT_EQ(View.Row(), 0);

    TObjectView Other;
    Other.Open(Lines);
    Other.Delete();
    EXPECT_EQ(Shown(), "Аналгин Ацетизал Бисептол") << "another grid changed the same list";
    Other.Append();
    Other["NAME"] = "Аз";
    Other.Post();
    EXPECT_EQ(Shown(), "Аз Аналгин Ацетизал Бисептол");
}

TEST_F(ObjectView, AnEditStaysWithItsObject)
{
    View.SetFilter("QUANTITY < 9");
    View.SetFiltered(true);
    View.SetIndexFieldNames("NAME");
    View.Edit();
    View["NAME"] = "Яхния";
    Lines.Refresh(); // as if another user had changed the list
    EXPECT_EQ(View.Row(), 3);
    View["QUANTITY"] = 9;
    EXPECT_EQ(Lines[1].Quantity(), 9);
    Lines.Refresh();
    EXPECT_EQ(View.RowCount(), 3);
    EXPECT_THROW(View["QUANTITY"] = 5, EAssertion) << "the filter took the row away";
    View.Cancel();
    EXPECT_EQ(Shown(), "Аналгин Бисептол Валидол");
}

TEST_F(ObjectView, OutlivesItsList)
{
    auto Short = std::make_unique<TLines>(std::vector<TObjectColumn<TSoldLine>>{{"NAME", "Name"}});
    Short->Add().SetName("Сам");
    View.Edit();
    View.SetDataView(Short.get());
    EXPECT_EQ(Shown(), "Сам") << "an open view stays open";
    View.Edit();
    Short.reset();
    EXPECT_EQ(View.RowCount(), 0);
    EXPECT_EQ(View.GetDataView(), nullptr);
    View.Close();
    EXPECT_THROW(View.TDataSet::Open(), EAssertion);
}

namespace {

// A view without TObjectView, as some documents have it: it tells of no changes, its rows are fixed, and one
// column can be edited.
class TCorrection : public IDataView {
public:
    int RecordCount() const override { return 2; }
    const TPropFieldDefs& FieldDefs() const override { return Defs; }
    QVariant GetValue(int Row, const QString& Name) const override
    {
        return Name == "DELTA" ? Delta[Row] : QVariant(Row);
    }

    TPropFieldDefs Defs = {{"ROW", EPropKind::Word},
                           {"DELTA", EPropKind::Integer},
                           {"NOTHING", EPropKind::None},
                           {"BIG", EPropKind::LargeInt}};
    int Delta[2] = {};
};

class TEditableCorrection : public TCorrection, public IDataEdit {
public:
    int Append() override { return -1; }
    void Insert(int) override {}
    void Delete(int) override {}
    void Edit() override {}
    void Post() override {}
    void Cancel() override {}
    void SetValue(int Row, const QString&, const QVariant& Value) override { Delta[Row] = Value.toInt(); }
};

} // namespace

TEST(ObjectLists, WrittenByHandKeepWhatTheyDontAllow)
{
    TCorrection Fixed;
    TObjectView View;
    View.Open(Fixed);
    EXPECT_EQ(View.FieldDefs().size(), 3u);
    EXPECT_FALSE(View.CanModify());
    EXPECT_THROW(View.Edit(), EAssertion);
    EXPECT_THROW(View.Locate("ROW", 1), EAssertion);
    EXPECT_THROW(View.Locate("BIG", 1), EAssertion);

    TEditableCorrection Editable;
    View.SetDataView(&Editable);
    View.SetIndexFieldNames("DELTA DESC");
    View.Last();
    View.Edit();
    View["DELTA"] = 4;
    View.Post();
    EXPECT_EQ(Editable.Delta[1], 4);
    EXPECT_EQ(View.Row(), 0);
    EXPECT_THROW(View.Append(), EAbort);
    EXPECT_THROW(View.Insert(), EAbort);
    EXPECT_THROW(View.Delete(), EAbort);
    EXPECT_EQ(View.RowCount(), 2);
    EXPECT_EQ(View.State(), TDataSet::EState::Browse);
}

#include "ObjectViewTest.moc"
