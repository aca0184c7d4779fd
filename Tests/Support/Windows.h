#pragma once

#include "Platform/grid/Grid.h"
#include "Tests/Support/Answers.h"

#include <QApplication>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

#include <gtest/gtest.h>

// Working in a window by the names of its controls.

inline void RunAction(QWidget& Window, const QString& Action)
{
    Find<TAction>(Window, Action)->Execute();
}

// The rows of a window's grid. The name can be left out if it has only one.
inline TDataSet& GridRows(QWidget& Window, const QString& Grid = {})
{
    return *Find<TGrid>(Window, Grid)->DataSet();
}

inline void EnterCell(TDataSet& Rows, int Row, const char* Field, const QVariant& Value)
{
    Rows.MoveTo(Row);
    Rows.Edit();
    Rows[Field] = Value;
    Rows.Post();
}

// Enters a text into a box that asks for one.
inline auto Entering(const QString& Text)
{
    return [Text](TForm& Box) {
        Box.findChild<QLineEdit*>()->setText(Text);
        Box.CloseWith(mrOk);
    };
}

// A base of fixtures whose user has only a keyboard and a scanner. The keys go to the modal window in front.
struct TAtTheKeyboard {
    static void Press(Qt::Key Key, Qt::KeyboardModifiers Held = {}) { QTest::keyClick(AtHand(), Key, Held); }
    static void Type(const QString& Text)
    {
        for (const QChar Letter : Text)
            QTest::sendKeyEvent(QTest::Click, AtHand(), Qt::Key_unknown, QString(Letter), Qt::NoModifier);
    }
    static void Scan(const QString& Text)
    {
        Type(Text);
        Press(Qt::Key_Return);
    }
    static void Rest()
    {
        QEventLoop Loop;
        QTimer::singleShot(300, &Loop, &QEventLoop::quit);
        Loop.exec();
    }
    // Makes the window active again after a message.
    static void Return(QWidget& Window)
    {
        Window.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Window));
    }
    static QString Focused(const QWidget& Window) { return Window.focusWidget()->objectName(); }

    // Presses the key until the field has the focus.
    static void GoTo(const QString& Field, Qt::Key Key = Qt::Key_Tab)
    {
        const QWidget& Window = *QApplication::activeModalWidget();
        for (int Stop = 0; Stop < 60 && Focused(Window) != Field; ++Stop)
            Press(Key);
        ASSERT_EQ(Focused(Window), Field);
    }

private:
    // Raises when no window is there: for a key that nobody takes the toolkit would end the whole suite.
    static QWidget* AtHand()
    {
        QWidget* Window = QApplication::activeModalWidget();
        Check(Window || QGuiApplication::focusWindow(), "No window is there to take the key");
        return Window && Window->focusWidget() ? Window->focusWidget() : Window;
    }
};
