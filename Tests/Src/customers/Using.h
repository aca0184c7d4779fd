#pragma once

#include "Library/Controls/ObjectBinding.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

// What a user does in the windows for customers.

inline bool IsEnabled(QWidget& Form, const QString& Action)
{
    Find<TAction>(Form, Action)->Renew();
    return Find<TAction>(Form, Action)->isEnabled();
}

// Types into an edit, on whatever page it is, and leaves it.
inline void Fill(QWidget& Form, const QString& Name, const QString& Text)
{
    Form.activateWindow();
    ASSERT_TRUE(QTest::qWaitFor([&] { return QGuiApplication::focusWindow() == Form.windowHandle(); }));
    auto* Edit = Find<QLineEdit>(Form, Name);
    if (auto* Bound = dynamic_cast<IObjectControl*>(Edit))
        FocusDataProperty(Form, Bound->Binding().DataProperty()); // opens the edit's page
    Edit->clearFocus();
    EnterText(Edit, Text);
    if (Text.isEmpty())
        Edit->clear();
    dynamic_cast<IPendingEntry*>(Edit)->CommitEntry();
}
