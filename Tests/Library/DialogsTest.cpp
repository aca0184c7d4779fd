#include "Library/dialogs/BrowseDialogs.h"
#include "Library/dialogs/DVDialog.h"
#include "Library/dialogs/MemoDialog.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/Currency.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Keys.h"

#include <QComboBox>
#include <QDateEdit>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QTest>

#include <gtest/gtest.h>

namespace {

class TStockDialog : public TDVDialog {
public:
    PARAMETER(QDate, StartDate, "От дата:", QDate(2024, 5, 1));
    PARAMETER(QDate, EndDate, "До дата:", QDate(2024, 5, 17));
    PARAMETER(int, GroupID, "Група стоки:", 997345, {{"Всички", 997345}, {"Лекарства", 1}});
    PARAMETER(QList<int>, Producers, "Производители:", {7}, {{"Първи", 7}, {"Втори", 8}});
    PARAMETER(int, QntUnder, "Нал. под минимум:", 3, "опаковки");
    PARAMETER(Currency, Price, "Цена над:", Currency(12.5), "лв.");
    PARAMETER(QString, Name, "Наименование:");
    PARAMETER(bool, OnlyActive, "Само активните стоки", true);

    TStockDialog() : TDVDialog("Стокова наличност")
    {
        StartDate.OnChanged = [this] { EndDate.Show(std::max(StartDate.Entered(), EndDate.Entered())); };
    }

protected:
    void CheckForm() override
    {
        if (QntUnder.Entered() < 0)
            throw EError("Въведете брой.");
    }
};

} // namespace

TEST(ParameterDialog, GivesWhatWasConfirmed)
{
    TAnswers Answers;
    TStockDialog Dialog;
    Dialog.GroupID = 1;
    const auto Change = [](TForm& Form) {
        EXPECT_EQ(Find<QComboBox>(Form, "GroupID")->currentText(), "Лекарства");
        EXPECT_EQ(Find<QLineEdit>(Form, "Price")->text(), "12,50");
        Find<QDateTimeEdit>(Form, "StartDate")->setDate(QDate(2024, 6, 2));
        Find<QListWidget>(Form, "Producers")->item(1)->setCheckState(Qt::Checked);
        EnterText(Find<QWidget>(Form, "Price"), "13,40");
        EnterText(Find<QWidget>(Form, "Name"), "Аспирин");
        Find<QAbstractButton>(Form, "OnlyActive")->click();
        EnterText(Find<QWidget>(Form, "QntUnder"), "5");
    };
    Answers.Do([&](TForm& Form) {
        Change(Form);
        QTest::keyClick(Form.focusWidget(), Qt::Key_Escape);
    });
    EXPECT_FALSE(Dialog.Execute());
    EXPECT_EQ(Dialog.QntUnder, 3);
    EXPECT_EQ(Dialog.StartDate, QDate(2024, 5, 1));

    Answers.Do([&](TForm& Form) {
        Change(Form);
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return, Qt::ControlModifier);
    });
    EXPECT_TRUE(Dialog.Execute());
    EXPECT_EQ(Dialog.GetForm(), nullptr);
    EXPECT_EQ(Dialog.StartDate, QDate(2024, 6, 2));
    EXPECT_EQ(Dialog.EndDate, QDate(2024, 6, 2));
    EXPECT_EQ(Dialog.GroupID, 1);
    EXPECT_EQ(Dialog.Producers(), QList<int>({7, 8}));
    EXPECT_EQ(Dialog.QntUnder, 5);
    EXPECT_EQ(Dialog.Price, Currency(13.4));
    EXPECT_EQ(Dialog.Name, "Аспирин");
    EXPECT_FALSE(Dialog.OnlyActive);
}

TEST(ParameterDialog, StaysOpenWhileAnEntryIsWrong)
{
    QStringList Said;
    ShowFailure = [&](const EError& Error) { Said += Error.Message(); };
    TAnswers Answers;
    TStockDialog Dialog;
    Answers.Do([](TForm& Form) {
        EnterText(Find<QWidget>(Form, "QntUnder"), "-1");
        Find<TAction>(Form, "acConfirm")->Execute();
        EXPECT_TRUE(Form.isVisible());
        EnterText(Find<QWidget>(Form, "QntUnder"), "1");
        Find<TAction>(Form, "acConfirm")->Execute();
    });
    EXPECT_TRUE(Dialog.Execute());
    EXPECT_EQ(Said, QStringList("Въведете брой."));
    Dialog.SilentMode = true;
    EXPECT_FALSE(Dialog.Execute());
}

TEST(MemoDialog, KeepsTheTextUnlessItWasConfirmedAndMayChange)
{
    TDVMemoDialog Memo;
    Memo.Text = "стар";
    TAnswers Answers;
    for (const auto& [ReadOnly, Action, Text] :
         {std::tuple(false, "acCancel", "стар"), std::tuple(true, "acConfirm", "стар"),
          std::tuple(false, "acConfirm", "нов")}) {
        Memo.ReadOnly = ReadOnly;
        Answers.Do([Action = Action](TForm& Form) {
            Find<QPlainTextEdit>(Form, "memEdit")->setPlainText("нов");
            Find<TAction>(Form, Action)->Execute();
        });
        EXPECT_EQ(Memo.Execute(), QString(Action) == "acConfirm");
        EXPECT_EQ(Memo.Text, Text);
    }
}

TEST(BrowseFolder, KeepsTheFolderWhenTheUserGivesUp)
{
    TAnswers Answers;
    TDVBrowseFolderDialog Dialog{"Папка за архив", "/home"};
    Answers.Choose({});
    EXPECT_FALSE(Dialog.Execute());
    EXPECT_EQ(Dialog.Folder, "/home");
    Answers.Choose({"/tmp"});
    EXPECT_TRUE(Dialog.Execute());
    EXPECT_EQ(Dialog.Folder, "/tmp");
}
