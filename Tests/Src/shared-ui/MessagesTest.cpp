#include "Library/effects/SmoothShow.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/shared-ui/messages/PopupMessage.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Tests/Support/Answers.h"

#include <QScreen>
#include <QTest>
#include <QToolButton>

#include <gtest/gtest.h>

TEST(CustomMessages, OnlyTheButtonOrEnterConfirm)
{
    const auto Press = [](int Key) {
        return [Key](TForm& Form) { QTest::keyClick(Form.focusWidget(), Qt::Key(Key)); };
    };
    TAnswers Answers;
    Answers.Do(Press(Qt::Key_Return));
    EXPECT_TRUE(CustomConfirm("Да се изтрият ли данните?", 3));
    Answers.Do(Press(Qt::Key_Escape));
    EXPECT_FALSE(CustomWarningConfirm("Да се изтрият ли данните?"));
    Answers.Do(Press(Qt::Key_Escape));
    EXPECT_EQ(ShowCustomMessage("Няма връзка.", 1), mrCancel);
    Answers.Click("OK");
    EXPECT_EQ(ShowCustomMessage("Няма връзка.", 1), mrOk);
}

TEST(ProgressMessage, OneAtATime)
{
    const auto Shown = [] {
        QStringList Texts;
        for (const QWidget* Window : QApplication::topLevelWidgets())
            if (Window->isVisible())
                for (const QLabel* Label : Window->findChildren<QLabel*>())
                    Texts += Label->text();
        return Texts;
    };
    {
        TProgressMessage Progress("Второ", 1, "1 от 2");
        EXPECT_EQ(Shown(), QStringList({"Второ", "1 от 2"}));
        Progress.SetMessage("Трето");
        Progress.SetDetail("2 от 2");
        EXPECT_EQ(Shown(), QStringList({"Трето", "2 от 2"}));
    }
    EXPECT_TRUE(Shown().isEmpty());
}

TEST(PopupMessage, StaysOnTheScreenAndTellsWhenTheUserClosesIt)
{
    QWidget Window;
    Window.show();
    const QRect Screen = Window.screen()->availableGeometry();
    int Told = 0;
    const auto Show = [&] {
        return ShowPopupMessage("Изпратена е заявка за актуализация.", mtInformation,
                                {Screen.right() - 100, Screen.bottom() - 20, 300, 0}, &Window,
                                [&] { ++Told; });
    };
    QPointer<TPopupFrm> Note = Show();
    EXPECT_TRUE(QTest::qWaitFor([&] { return Screen.adjusted(8, 8, -8, -8).contains(Note->geometry()); }));
    EXPECT_GT(Note->height(), 20);
    Find<QToolButton>(*Note, "btnClose")->click();
    QTest::qWait(1);
    EXPECT_FALSE(Note);
    EXPECT_EQ(Told, 1);

    Note = Show();
    Note->close();
    QTest::qWait(1);
    EXPECT_FALSE(Note);
    EXPECT_EQ(Told, 1);
}

TEST(PopupMessage, CanBeClosedWhileItsWindowIsModal)
{
    TAnswers Answers;
    TForm Editor("Продажба");
    Answers.Do([](TForm& Shown) {
        const QPointer<TPopupFrm> Note =
            ShowPopupMessage("Промоция", mtInformation, {10, 10, 300, 0}, &Shown);
        QTest::qWait(400);
        const auto* Close = Find<QToolButton>(*Note, "btnClose");
        QTest::mouseClick(Note->windowHandle(), Qt::LeftButton, {}, Close->geometry().center());
        QTest::qWait(1);
        EXPECT_FALSE(Note);
        Shown.close();
    });
    Editor.ShowModal();
}

TEST(SmoothShow, ShowsTheControlWhenTheFrameHasArrived)
{
    QWidget Window;
    Window.show();
    TDVSmoothShow Show(&Window);
    Show.Delay = 1;
    Show.Enabled = false;
    Show.Execute();
    EXPECT_FALSE(Show.IsAnimating());
    QStringList Steps;
    const auto Note = [&](const char* Step) {
        return [&, Step] { Steps += QString(Step) + (Window.mask().isEmpty() ? " visible" : " hidden"); };
    };
    Show.OnFinishing = Note("finishing");
    Show.OnFinish = Note("finished");
    Show.Enabled = true;
    Show.Execute();
    Show.Execute();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Show.IsAnimating(); }));
    EXPECT_EQ(Steps, QStringList({"finishing hidden", "finished visible"}));

    QPushButton Source("От", &Window);
    QPushButton Target("До", &Window);
    bool Refused = false;
    QTimer::singleShot(0, [&] {
        try {
            ZoomControlRect(Target, Source);
        } catch (const EAbort&) {
            Refused = true;
        }
    });
    ZoomControlRect(Source, Target);
    EXPECT_TRUE(Refused);
}
