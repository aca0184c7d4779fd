#include "Library/messages/MessageDialogs.h"
#include "Library/messages/WaitForm.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Keys.h"

#include <QApplication>
#include <QClipboard>
#include <QTest>
#include <QTimer>

#include <gtest/gtest.h>

namespace {

struct TKeyCase {
    TMsgDlgButtons Buttons;
    QString Keys;
    int Controller; // the answer of the controller's message boxes
    int Plain;      // the answer of MessageDlgBg
};

} // namespace

TEST(Messages, AnswerByKeys)
{
    const TKeyCase Cases[] = {
        {mbYes | mbNo, "Esc", mrCancel, mrNo},
        {mbYes | mbNo | mbCancel, "Esc", mrCancel, mrCancel},
        {mbOK, "Esc", mrCancel, mrOk},
        {mbYes | mbNo, "Return", mrYes, mrYes},
        {mbYes | mbNo, "Right,Return", mrNo, mrNo},
        {mbYes | mbNo, "н", mrNo, mrNo},
        {mbYes | mbNo | mbCancel, "О", mrCancel, mrCancel},
        {mbYes | mbYesToAll, "а", mrYesToAll, mrYesToAll},
    };
    const TMessageController Controller;
    for (const TKeyCase& Case : Cases) {
        TAnswers Answers;
        const auto Press = [&](TForm& Form) {
            for (const QString& Key : Case.Keys.split(',')) {
                const QKeySequence Known = Key.size() > 1 ? QKeySequence(Key) : QKeySequence();
                if (Known.isEmpty())
                    TypeText(Form.focusWidget(), Key);
                else
                    QTest::keySequence(Form.focusWidget(), Known);
            }
            EXPECT_FALSE(Form.isVisible()) << qPrintable(Case.Keys);
        };
        Answers.Do(Press);
        EXPECT_EQ(Controller.MessageDlg("Изтриване?", mtConfirmation, Case.Buttons), Case.Controller)
            << qPrintable(Case.Keys);
        Answers.Do(Press);
        EXPECT_EQ(MessageDlgBg("Изтриване?", mtConfirmation, Case.Buttons), Case.Plain)
            << qPrintable(Case.Keys);
    }
}

TEST(Messages, FitTheScreenAndCanBeCopied)
{
    const QString Long = QString("Стоката няма наличност.\r\n").repeated(500) + QString(600, 'W');
    const auto Box = TMessageController().CreateMessageForm(Long, mtError, mbOK);
    Box->show();
    EXPECT_TRUE(Box->screen()->availableGeometry().size().expandedTo(Box->size()) ==
                Box->screen()->availableGeometry().size());
    EXPECT_EQ(Box->windowTitle(), "Грешка");
    QTest::keySequence(Box.get(), QKeySequence::Copy);
    EXPECT_EQ(QApplication::clipboard()->text(), Long);
}

TEST(Messages, AnAnswerForGoodIsNotAskedAgain)
{
    TAnswers Answers;
    int Remembered = NotRemembered;
    Answers.Click("OK");
    EXPECT_EQ(MessageDlgDontShowAgain("Отстъпките ще се променят.", Remembered), mrOk);
    EXPECT_EQ(Remembered, NotRemembered);
    Answers.Do([](TForm& Form) {
        Find<QCheckBox>(Form, "Check")->click();
        Find<QPushButton>(Form, "No")->click();
    });
    EXPECT_EQ(MessageDlgDontShowAgain("Отстъпките ще се променят.", Remembered, mbYes | mbNo), mrNo);
    EXPECT_EQ(MessageDlgDontShowAgain("Отстъпките ще се променят.", Remembered, mbYes | mbNo), mrNo);
    EXPECT_EQ(Answers.Seen().size(), 2);
}

TEST(InputQuery, TakesTheTextOnlyWhenConfirmed)
{
    const TMessageController Controller;
    TAnswers Answers;
    QString Value = "12";
    Answers.Do([](TForm& Form) {
        auto* Edit = Find<QLineEdit>(Form, "edValue");
        TypeText(Edit, "345"); // replaces the selected text
        QTest::keyClick(Edit, Qt::Key_Escape);
    });
    EXPECT_FALSE(Controller.InputQuery("Код", "Въведете код:", mtCustom, Value));
    EXPECT_EQ(Value, "12");
    Answers.Do([](TForm& Form) {
        auto* Edit = Find<QLineEdit>(Form, "edValue");
        EXPECT_NE(Edit->displayText(), "12");
        TypeText(Edit, "345");
        QTest::keyClick(Edit, Qt::Key_Return);
    });
    EXPECT_TRUE(Controller.InputQuery("Код", "Въведете код:", mtCustom, Value, {}, true));
    EXPECT_EQ(Value, "345");
}

TEST(InputQuery, CopiesWhatStandsBetweenMarkers)
{
    const std::pair<QString, QString> Cases[] = {
        {"Код за активиране: |A7-33|", "A7-33"}, {"Код |A7", "преди"}, {"Код || няма", "преди"}};
    for (const auto& [Prompt, Copied] : Cases) {
        QApplication::clipboard()->setText("преди");
        TAnswers Answers;
        Answers.Do([](TForm& Form) {
            QTest::mouseDClick(Find<QLabel>(Form, "Message"), Qt::LeftButton);
            Form.close();
        });
        QString Value;
        TMessageController().InputQuery("Код", Prompt, mtInformation, Value, '|');
        EXPECT_EQ(QApplication::clipboard()->text(), Copied);
        EXPECT_EQ(Answers.Seen().last(), QString(Prompt).remove('|'));
    }
}

TEST(WaitForm, BlocksOtherWindowsUntilItsWorkEnds)
{
    QWidget Window;
    QPushButton Other("Запис", &Window);
    int Clicks = 0;
    QObject::connect(&Other, &QPushButton::clicked, [&] { ++Clicks; });
    Window.show();
    Window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
    const auto Click = [&] {
        QTest::mouseClick(Window.windowHandle(), Qt::LeftButton, {}, Other.geometry().center());
    };
    try {
        TDVExecWaitForm Wait("Обработване на стоките...");
        Wait.SetAllowCancel(true);
        Wait.Show();
        Wait.SetProgress(5, 0);
        EXPECT_EQ(Wait.pbProgress->value(), 0);
        Wait.SetProgress(5, 20);
        EXPECT_EQ(Wait.pbProgress->value(), 25);
        Click();
        Wait.close();
        EXPECT_TRUE(Wait.isVisible());
        EXPECT_FALSE(Wait.Cancelled());
        QTest::keyClick(&Wait, Qt::Key_Escape);
        EXPECT_TRUE(Wait.Cancelled());
        throw EError("Няма връзка.");
    } catch (const EError&) {
        EXPECT_EQ(Clicks, 0);
    }
    Click();
    EXPECT_EQ(Clicks, 1);
}

TEST(WaitForm, IsStillWholeWhenItsLastKeyComes)
{
    bool IsWhole = false;
    {
        TDVExecWaitForm Wait("Обработване на стоките...");
        Wait.SetAllowCancel(true);
        Wait.OnCancel = [&] { IsWhole = Wait.inherits("TDVExecWaitForm"); };
        Wait.Show();
        QTimer::singleShot(0, &Wait, [&] { QTest::keyClick(&Wait, Qt::Key_Escape); });
    }
    EXPECT_TRUE(IsWhole);
}

TEST(Messages, TheTabKeyGoesRound)
{
    TInputForm Form("Код", "Въведете код:", mtCustom, {});
    Form.show();
    Form.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Form));
    QList<QWidget*> Way;
    for (int Step = 0; Step < 4; ++Step) {
        Way += Form.focusWidget();
        SendTabKey(Form);
    }
    EXPECT_NE(Way[0], Way[1]);
    EXPECT_EQ(Way[0], Way[3]);
}
