#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/freeform/FreeFormDialog.h"
#include "Platform/data/MemTable.h"
#include "Platform/forms/Guard.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Keys.h"

#include <QTest>

#include <gtest/gtest.h>

class TOperator : public TFreeForm<TOperator> {
    Q_OBJECT
    PUBLISHED(QString, Device, "DT123456")
    PUBLISHED(QString, Code)
    PUBLISHED(QString, Secret)
    PUBLISHED(double, Discount)
    PUBLISHED(int, Kind, 20)
    PUBLISHED(QDate, Since, 2026, 1, 31)
    PUBLISHED(bool, IsActive, true)

public:
    TOperator() { SetDialogFormCaption("Оператор"); }

    TDialogControls GetDialogControls() const override
    {
        TMemTable Kinds({{"ID", TFieldType::Integer}, {"NAME"}});
        Kinds.Open();
        Kinds.AppendRow({10, "Продажби"});
        Kinds.AppendRow({20, "Сторно"});
        Kinds.First();
        return {
            {"Device", "Устройство:", ReadOnly()},
            {"Code", "Код:", MaxLength(4)},
            {"Secret", "Парола:", Password()},
            {"Discount", "Отстъпка:", "0.00"},
            {"Kind", "Вид:", ReadKeyItems(Kinds)},
            {"Since", "От:"},
            {"IsActive", "Активен"},
            {"ID", "№:", AsLabel()},
        };
    }

    TDialogActions GetDialogActions() override
    {
        return {{"acDefault", "Подр. F1", "F1", [this] { SetCode("1"); }}};
    }

    void Validate() override
    {
        if (Secret().isEmpty())
            throw EInvalidProperty("Secret", "Въведете парола.");
    }

    void Load(int ID) override { SetID(ID); }
    void Save() override { Saved = Code(); }

    QString Saved;
};

namespace {

class FreeForm : public testing::Test {
protected:
    FreeForm()
    {
        Operator.SetSecret("0000");
        ShowFailure = [this](const EError& Error) { Told += Error.Message(); };
    }

    TOperator Operator;
    TAnswers Answers;
    QStringList Told;
};

} // namespace

TEST_F(FreeForm, MakesEachControlAsDescribed)
{
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(Form.windowTitle(), "Оператор");
        EXPECT_TRUE(Find<TDVObjectEdit>(Form, "Device")->isReadOnly());
        EXPECT_EQ(Find<TDVObjectEdit>(Form, "Code")->maxLength(), 4);
        EXPECT_EQ(Find<TDVObjectEdit>(Form, "Secret")->echoMode(), QLineEdit::Password);
        EXPECT_EQ(Find<TDVObjectEdit>(Form, "Discount")->text(), "0,00");
        EXPECT_EQ(Find<TDVObjectComboBox>(Form, "Kind")->currentText(), "Сторно");
        EXPECT_EQ(Find<TDVObjectDateTimePicker>(Form, "Since")->text(), "31.01.2026");
        EXPECT_EQ(Find<TDVObjectCheckBox>(Form, "IsActive")->text(), "Активен");
        EXPECT_EQ(Find<TDVObjectLabel>(Form, "ID")->text(), "-1");
        Form.CloseWith(mrCancel);
    });
    Operator.Execute();
    Answers.Do([](TForm& Form) {
        EXPECT_TRUE(Find<TDVObjectEdit>(Form, "Code")->isReadOnly());
        EXPECT_FALSE(Find<TDVObjectCheckBox>(Form, "IsActive")->isEnabled());
        Form.CloseWith(mrCancel);
    });
    Operator.Execute(nullptr, true);
}

TEST_F(FreeForm, ChangesTheObjectOnlyWhenConfirmed)
{
    const auto Type = [this](const QString& Code, Qt::Key Key, Qt::KeyboardModifiers Held = {}) {
        Answers.Do([=](TForm& Form) {
            auto* Edit = Find<TDVObjectEdit>(Form, "Code");
            EnterText(Edit, Code);
            QTest::keyClick(Edit, Key, Held);
            EXPECT_FALSE(Form.isVisible());
        });
    };
    Type("7", Qt::Key_Escape);
    EXPECT_FALSE(Operator.Execute());
    EXPECT_EQ(Operator.Code(), "");

    Type("8", Qt::Key_Return, Qt::ControlModifier);
    EXPECT_TRUE(EditFreeFormObjectByID(Operator, 5));
    EXPECT_EQ(Operator.Saved, "8");
    EXPECT_EQ(Operator.ID(), 5);
    EXPECT_TRUE(Operator.IsModified());
    Operator.Clear();
    EXPECT_EQ(Operator.Code(), "");
    EXPECT_FALSE(Operator.IsModified());
    EXPECT_THROW(Operator.Delete(5), EAssertion);
}

TEST_F(FreeForm, StaysOpenOnTheRefusedProperty)
{
    Answers.Do([this](TForm& Form) {
        auto* Secret = Find<TDVObjectEdit>(Form, "Secret");
        auto* Code = Find<TDVObjectEdit>(Form, "Code");
        EnterText(Secret, "");
        QTest::keyClick(Secret, Qt::Key_Delete);
        QTest::keyClick(Secret, Qt::Key_F1);
        EXPECT_EQ(Code->text(), "1") << "an action works on the copy and shows what it did";
        Code->setFocus();
        Find<TAction>(Form, "acConfirm")->Execute();
        EXPECT_EQ(Told, QStringList{"Въведете парола."});
        EXPECT_TRUE(Form.isVisible());
        EXPECT_EQ(Form.focusWidget(), Secret);
        EXPECT_EQ(Operator.Code(), "");
        Form.CloseWith(mrCancel);
    });
    EXPECT_FALSE(Operator.Execute());
}

#include "FreeFormTest.moc"
