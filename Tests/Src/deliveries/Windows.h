#pragma once

#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

// Working in the windows of deliveries as a user does.

inline void Press(TForm& Form, int Key, Qt::KeyboardModifiers Held = {})
{
    QTest::keyClick(Form.focusWidget(), Qt::Key(Key), Held);
}

inline void Activate(TForm& Form)
{
    Form.show();
    Form.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
}

// Types the texts into whatever has the focus, each followed by Enter. An empty text leaves a field as it is.
inline void Type(TForm& Form, const QStringList& Texts)
{
    Activate(Form);
    for (const QString& Text : Texts) {
        TypeText(Form.focusWidget(), Text);
        Press(Form, Qt::Key_Return);
    }
}

inline void Enter(TForm& Form, const char* Box, const QString& Text)
{
    Activate(Form);
    Find<QWidget>(Form, Box)->setFocus(Qt::TabFocusReason);
    EnterText(Form.focusWidget(), Text);
    Press(Form, Qt::Key_Return);
}
