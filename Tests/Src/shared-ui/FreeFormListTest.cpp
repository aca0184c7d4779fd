#include "Src/shared-ui/lists/FreeFormList.h"
#include "Src/core/database/RecordTable.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Pharmacy.h"

#include <QTest>

namespace {

const TRecordTable Table{"N18_EMPLOYEE_POSITION", {"ID", "NAME=Name", "IS_ACTIVE=IsActive"}};

} // namespace

class TPosition : public TFreeForm<TPosition> {
    Q_OBJECT
    PUBLISHED(QString, Name)
    PUBLISHED(bool, IsActive, true)

public:
    TDialogControls GetDialogControls() const override
    {
        return {{"Name", "Наименование:"}, {"IsActive", "Активно"}};
    }
    void Load(int ID) override { Table.Load(*this, ID); }
    void Save() override
    {
        ChangeDatabase({lkEmployeePositions}, [this] { Table.Store(*this); });
        ;
    }
    bool CanDelete(int ID) override
    {
        return !QueryHasRows("SELECT ID FROM N18_APP_USER WHERE EMPLOYEE_POSITION_ID = :ID", {{"ID", ID}});
    }
    void Delete(int ID) override
    {
        ChangeDatabase({lkEmployeePositions}, [ID] { Table.Delete(ID); });
    }
};

namespace {

class FreeFormList : public TPharmacyTest {
protected:
    FreeFormList()
    {
        Change("DELETE FROM N18_EMPLOYEE_POSITION");
        Change("INSERT INTO N18_EMPLOYEE_POSITION VALUES (1, 'Управител', 'T')");
        Change("UPDATE OR INSERT INTO N18_APP_USER (ID, EMPLOYEE_POSITION_ID) VALUES (1, 1)");
    }

    void Open(bool ReadOnly = false)
    {
        const TFreeFormListInfo Positions{
            .Name = "PositionsForm",
            .Caption = "Длъжности",
            .Sql = "SELECT ID, NAME, IS_ACTIVE FROM N18_EMPLOYEE_POSITION",
            .OrderBy = "ID",
            .Columns = {{"NAME", "Наименование", 40}, {"IS_ACTIVE", "Активна", 8, CheckBox()}},
            .CannotDelete = "Длъжността се използва.",
            .ReadOnly = ReadOnly,
            .Actions = {{"acCopy", "&Копирай", "F7",
                         [](int ID) {
                             Change(R"(INSERT INTO N18_EMPLOYEE_POSITION
                                       SELECT ID + 100, NAME, 'T'
                                       FROM N18_EMPLOYEE_POSITION
                                       WHERE ID = :ID)",
                                    {{"ID", ID}});
                         }}},
        };
        List = std::make_unique<TFreeFormList>(std::make_unique<TPosition>(), Positions);
        List->show();
    }
    void Press(Qt::Key Key)
    {
        List->activateWindow();
        ASSERT_TRUE(QTest::qWaitFor([this] { return List->isActiveWindow(); }));
        QTest::keyClick(List->focusWidget(), Key);
    }
    void TypeName(const QString& Name, Qt::Key Key, Qt::KeyboardModifiers Held = {})
    {
        Answers.Do([=](TForm& Form) {
            auto* Edit = Find<QLineEdit>(Form, "Name");
            EnterText(Edit, Name);
            QTest::keyClick(Edit, Key, Held);
        });
    }
    QString Names()
    {
        Pharmacy.Transaction().Commit();
        return There("SELECT LIST(NAME) FROM N18_EMPLOYEE_POSITION").toString();
    }

    std::unique_ptr<TFreeFormList> List;
};

} // namespace

TEST_F(FreeFormList, AddsEditsAndDeletesByKeyboard)
{
    Open();
    TypeName("Касиер", Qt::Key_Return, Qt::ControlModifier);
    Press(Qt::Key_F5);
    EXPECT_EQ(Names(), "Управител,Касиер");

    const QString TooLong(1000, 'x');
    TypeName(TooLong, Qt::Key_Return, Qt::ControlModifier);
    Answers.Click("OK");
    Answers.Do([&](TForm& Again) {
        EXPECT_EQ(Find<QLineEdit>(Again, "Name")->text(), TooLong) << "what can't be stored isn't lost";
        Again.CloseWith(mrCancel);
    });
    Press(Qt::Key_F5);

    TypeName("Никой", Qt::Key_Escape);
    Press(Qt::Key_F6);
    EXPECT_EQ(Names(), "Управител,Касиер");
    TypeName("Фармацевт", Qt::Key_Return, Qt::ControlModifier);
    Press(Qt::Key_Return);
    EXPECT_EQ(Names(), "Управител,Фармацевт") << "the list stood on the new row";

    Answers.Click("Yes");
    Press(Qt::Key_F8);
    EXPECT_EQ(Names(), "Управител");

    Answers.Click("Yes");
    Answers.Click("OK");
    Press(Qt::Key_F8);
    EXPECT_EQ(Answers.Seen().last(), "Длъжността се използва.");
    Press(Qt::Key_F7);
    EXPECT_EQ(Names(), "Управител,Управител");
}

TEST_F(FreeFormList, OnlyShowsWhatIsReadOnly)
{
    Open(true);
    Press(Qt::Key_F5);
    Press(Qt::Key_F8);
    Answers.Do([](TForm& Form) {
        EXPECT_TRUE(Find<QLineEdit>(Form, "Name")->isReadOnly());
        Find<TAction>(Form, "acConfirm")->Execute();
    });
    Press(Qt::Key_F6);
    EXPECT_EQ(Names(), "Управител");
}

#include "FreeFormListTest.moc"
