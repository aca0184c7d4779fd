#include "Platform/forms/EnterKey.h"
#include "Platform/grid/GridFilter.h"
#include "Src/core/windows/FormMessage.h"
#include "Src/shared-ui/choosing/CheckedList.h"
#include "Src/shared-ui/choosing/SelectFromList.h"
#include "Src/shared-ui/lists/DownOnEnter.h"
#include "Src/shared-ui/lists/GUIGenerator.h"
#include "Src/shared-ui/lists/ListForm.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/Windows.h"

#include <QMenu>
#include <QTest>

namespace {

class TSuppliersForm : public TListForm {
public:
    TSuppliersForm() : TListForm("Доставчици")
    {
        setObjectName("SuppliersForm");
        dgrSuppliers = TakeControl("dgrSuppliers", new TGrid({{"ID", "Код", 8},
                                                              {"NAME", "Наименование", 40},
                                                              {"CREATED", "Дата", 12},
                                                              {"IS_OWN", "Свой", 8, CheckBox()}}));
        List(dgrSuppliers,
             R"(SELECT ID - 1000 ID, NAME, DATE '2024-05-01' + ID - 1001 CREATED, IIF(ID > 1002,
                  'T', 'F') IS_OWN
                FROM SUPPLIER
                WHERE ID > 1000)",
             "ID");
    }

    QList<int> Shown() const
    {
        TDataSet& Rows = *dgrSuppliers->DataSet();
        QList<int> Result;
        for (int Row = 0; Row < Rows.RowCount(); ++Row)
            Result += Rows.Value(Row, "ID").toInt();
        return Result;
    }
    using TListForm::Records;

    TGrid* dgrSuppliers;
    QList<int> Edited, Deleted;

protected:
    int EditRecord(int ID) override
    {
        Edited += ID;
        return 0;
    }
    void DeleteRecord(int ID) override { Deleted += ID; }
    QString DeleteQuestion() const override { return {}; }
};

class ListWindow : public TPharmacyTest {
protected:
    ListWindow()
    {
        const QStringList Names = {"Антон и син", "Бета О'Хара 50%", "Вита Антон", "Гама", "Делта"};
        for (int ID = 1; const QString& Name : Names)
            Change("INSERT INTO SUPPLIER (ID, NAME) VALUES (1000 + :ID, :NAME)",
                   {{"ID", ID++}, {"NAME", Name}});
    }
    TSettingsFolder Settings;
};

} // namespace

TEST_F(ListWindow, NarrowsByWhatStandsUnderTheTitles)
{
    TSuppliersForm List;
    List.show();
    List.acFilter->Execute();
    const struct {
        QString Field, Typed;
        QList<int> Shown;
    } Cases[] = {
        {"NAME", "антон", {1, 3}},
        {"NAME", "син ант", {1}},
        {"NAME", "о'хара", {2}},
        {"NAME", "а !антон", {2, 4, 5}},
        {"NAME", "' OR 1=1 --", {}},
        {"ID", "2-4", {2, 3, 4}},
        {"ID", ">3", {4, 5}},
        {"ID", "3", {3}},
        {"CREATED", "03.05.2024", {3}},
        {"CREATED", "<=02.05.2024", {1, 2}},
        {"CREATED", "05.2024", {1, 2, 3, 4, 5}},
        {"CREATED", "04.0", {1, 2, 3, 4, 5}}, // the date isn't complete yet
        {"IS_OWN", "да", {3, 4, 5}},
    };
    TMemTable Copy(List.Records().FieldDefs());
    Copy.Open();
    Copy.CopyFrom(List.Records());
    TDataSet* const Sources[] = {&List.Records(), &Copy};
    for (int At = 0; At < 2 * static_cast<int>(std::size(Cases)); ++At) {
        const auto& Case = Cases[At / 2];
        List.dgrSuppliers->SetDataSet(Sources[At % 2]);
        QWidget* Edit = Find<QWidget>(List, "ed" + Case.Field);
        EnterText(Edit, Case.Typed);
        QTest::keyClick(Edit, Qt::Key_Return);
        EXPECT_EQ(List.Shown(), Case.Shown)
            << qPrintable(Case.Field + ": " + Case.Typed) << " in source " << At % 2;
        EXPECT_EQ(List.focusWidget(), List.dgrSuppliers);
        Edit->setFocus();
        QTest::keyClick(Edit, Qt::Key_Escape);
        EXPECT_EQ(List.Shown().size(), 5);
        EXPECT_TRUE(List.isVisible());
    }
    List.dgrSuppliers->SetDataSet(&List.Records());
    EnterText(Find<QWidget>(List, "edNAME"), "антон");
    EnterText(Find<QWidget>(List, "edID"), ">1");
    List.dgrSuppliers->Filter().Apply();
    List.dgrSuppliers->SortBy("NAME desc");
    EXPECT_EQ(List.Shown(), QList<int>{3}) << "sorting keeps the filter";
    EXPECT_EQ(List.dgrSuppliers->Filter().Description(), "Код: >1, Наименование: антон");
    List.ShowRecord(4);
    EXPECT_EQ(List.Records()["ID"].AsInteger(), 4) << "a new record is shown whatever the filter";
}

TEST_F(ListWindow, AScanOpensOnlyTheRowThatItFinds)
{
    Change("UPDATE SUPPLIER SET NAME = '770000A0' || IIF(ID = 1004, '12', '98') WHERE ID IN (1004, 1005)");
    TSuppliersForm List;
    List.show();
    List.dgrSuppliers->setFocus();
    List.dgrSuppliers->SetCurrentField("NAME");
    TAtTheKeyboard::Return(List);
    quint64 Time = 1000;
    const auto Type = [&](const QString& Text, int Pause) {
        for (const QChar Char : Text) {
            const int ScanCode = Char == u'ь' ? 38 : 0; // A, under the Bulgarian layout
            const int Name = Char == '\r' ? int(Qt::Key_Return) : Char.unicode();
            QKeyEvent Key(QEvent::KeyPress, Name, {}, ScanCode, 0, 0, Char);
            Key.setTimestamp(Time += Pause);
            QCoreApplication::sendEvent(List.dgrSuppliers, &Key);
        }
    };
    constexpr int Scanner = 2, Hand = 2 * ScannerPauseMs;
    Type("770000A029\r", Scanner);
    EXPECT_EQ(List.Edited, QList<int>()) << "the row on which the list happens to stand";
    EXPECT_EQ(Settings.Told, QStringList("Кодът \"770000A029\" не е намерен в избраната колона."));
    Type("770000A012\r", Scanner);
    Type("770000A098\r", Scanner);
    EXPECT_EQ(List.Edited, (QList<int>{4, 5}));
    Type("770000ь012\r", Scanner);
    EXPECT_EQ(List.Edited, (QList<int>{4, 5, 4})) << "under the Bulgarian layout";
    Type("9", Hand);
    Time += 500;
    Type("770000A098\r", Scanner);
    EXPECT_EQ(List.Edited, (QList<int>{4, 5, 4, 5})) << "after a key that a hand has pressed";
    Type("7700", Scanner);
    Time += 400;
    Type("00A029\r", Scanner);
    EXPECT_EQ(List.Edited, (QList<int>{4, 5, 4, 5}))
        << "a remote desktop or a long list has held up its middle";
    EXPECT_EQ(Settings.Told.size(), 2);
    Type("770000A029\r", Hand);
    EXPECT_EQ(List.Edited, (QList<int>{4, 5, 4, 5, 5})) << "a hand ends its search so";
}

TEST_F(ListWindow, KeepsItsColumnsAndFollowsOtherWorkstations)
{
    const auto Choose = [](TGrid& Grid, const QString& Column) {
        QMenu Menu;
        Grid.FillColumnsMenu(Menu);
        for (QAction* Item : Menu.actions())
            if (Item->text() == Column)
                Item->trigger();
    };
    {
        TSuppliersForm List;
        List.show();
        Choose(*List.dgrSuppliers, "Дата");
        List.dgrSuppliers->SortBy("NAME desc");
        List.close();
    }
    TSuppliersForm List;
    List.show();
    EXPECT_TRUE(List.dgrSuppliers->isColumnHidden(2));
    EXPECT_EQ(List.Shown(), (QList<int>{5, 4, 3, 2, 1}));
    Choose(*List.dgrSuppliers, "Покажи всички");
    EXPECT_FALSE(List.dgrSuppliers->isColumnHidden(2));

    Execute(Pharmacy.Transaction(), "DELETE FROM SUPPLIER WHERE ID = 1004");
    Pharmacy.Transaction().Commit();
    PostDatabaseEventToForms();
    QCoreApplication::processEvents();
    EXPECT_EQ(List.Shown(), (QList<int>{5, 3, 2, 1}));

    Answers.Choose({Settings.Path("Доставчици.csv")});
    List.acExport->Execute();
    EXPECT_TRUE(Settings.Read("Доставчици.csv").contains("Делта"));
}

TEST_F(ListWindow, WhatIsToBeDeletedIsWhatTheUserWasAskedAbout)
{
    TSuppliersForm List;
    List.show();
    List.Records().Locate("ID", 3);
    Answers.Do([&](TForm& Question) {
        Execute(Pharmacy.Transaction(), "DELETE FROM SUPPLIER WHERE ID = 1003");
        Pharmacy.Transaction().Commit();
        PostDatabaseEventToForms();
        QCoreApplication::processEvents();
        EXPECT_EQ(List.Records()["ID"].AsInteger(), 3) << "the list waits for the answer";
        DM->Reconnect();
        Question.CloseWith(mrYes);
    });
    List.acDelete->Execute();
    EXPECT_EQ(List.Deleted, QList<int>{3});
    EXPECT_TRUE(QTest::qWaitFor([&] { return List.Shown() == QList<int>({1, 2, 4, 5}); }));

    List.Records().Locate("ID", 4);
    PostDatabaseEventToForms();
    DM->Reconnect();
    EXPECT_EQ(List.Records()["ID"].AsInteger(), 4) << "nor does a lost connection lead to the first row";
}

TEST_F(ListWindow, AGeneratedOneWorksOnItsRows)
{
    TGUIGenerator Lots("Липсващи партидни номера", "LotDataCheck",
                       {{"ID", TFieldType::Integer}, {"PARCEL_NO", TFieldType::String, 20}},
                       {{"PARCEL_NO", "Партида|Номер", 15}});
    int Opened = 0;
    Lots.AddAction("acOpen", "&Отвори", "F6", [&] { Opened = Lots.Rows["ID"].AsInteger(); });
    Lots.OnRefresh = [&] {
        Lots.Rows.AppendRow({1, "А-100"});
        Lots.Rows.AppendRow({2, "Б-200"});
    };
    Lots.Refresh();
    Answers.Do([&](TForm& Form) {
        Lots.Grid().Filter().SetText("PARCEL_NO", "б-2");
        Lots.Grid().Filter().Apply();
        EXPECT_EQ(Lots.Grid().DataSet()->KnownRows(), 1);
        Lots.Grid().setFocus();
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
    });
    Lots.ShowModal();
    EXPECT_EQ(Opened, 2);
}

TEST_F(ListWindow, WhatARowIsRefusedForIsToldOnce)
{
    TGUIGenerator Lots("Липсващи партидни номера", "LotDataCheck",
                       {{"ID", TFieldType::Integer}, {"PARCEL_NO", TFieldType::String, 20}},
                       {{"ID", "Код", 5, Editable()}, {"PARCEL_NO", "Партида|Номер", 15, Editable()}});
    Lots.Rows.AppendRow({1, ""});
    Lots.Rows.AppendRow({2, ""});
    Lots.Rows.First();
    bool IsKnown = false;
    Lots.Rows.BeforePost = [&] {
        if (!IsKnown)
            throw EError("Няма такава партида.");
    };
    DownOnEnter(Lots.Grid());
    Answers.Do([&](TForm& Form) {
        Lots.Grid().setFocus();
        Lots.Grid().SetCurrentField("PARCEL_NO");
        TypeText(Form.focusWidget(), "7");
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        EXPECT_EQ(Settings.Told, QStringList("Няма такава партида."));
        EXPECT_EQ(Lots.Rows["ID"].AsInteger(), 1);
        IsKnown = true;
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        EXPECT_FALSE(Lots.Rows.IsEditing());
    });
    Lots.ShowModal();
}

TEST_F(ListWindow, AScanChoosesNoItem)
{
    Answers.Do([](TForm& Window) {
        TAtTheKeyboard::Return(Window);
        ScanAt(Window, "3809990000086");
        EXPECT_TRUE(Window.isVisible());
        Window.CloseWith(mrCancel);
    });
    EXPECT_EQ(SelectFromList("Извеждане от продажба", {"Отпуснат", "Унищожен"}), -1);
}

TEST_F(ListWindow, TickedItemsAreTakenOnConfirmation)
{
    std::vector<TCheckedItem> Items = {{"Опаковка", 1, true}, {"Блистер", 2}};
    const auto TickAllAnd = [](const char* Action) {
        return [Action](TForm& Form) {
            Form.findChild<TAction*>("acAll")->Execute();
            Form.findChild<TAction*>(Action)->Execute();
        };
    };
    Answers.Do(TickAllAnd("acCancel"));
    EXPECT_FALSE(SelectChecked("Мерки", Items));
    EXPECT_FALSE(Items[1].Checked);
    Answers.Do(TickAllAnd("acConfirm"));
    EXPECT_TRUE(SelectChecked("Мерки", Items));
    EXPECT_TRUE(Items[1].Checked);
}
