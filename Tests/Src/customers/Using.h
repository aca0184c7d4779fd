#pragma once

#include "Library/Controls/ObjectBinding.h"
#include "Platform/data/DataSet.h"
#include "Platform/grid/Grid.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QLineEdit>
#include <QTest>

// What a user does in the windows of customers.

inline void Press(QWidget& Form, const QString& Action)
{
    Find<TAction>(Form, Action)->Execute();
}

inline bool IsEnabled(QWidget& Form, const QString& Action)
{
    Find<TAction>(Form, Action)->Renew();
    return Find<TAction>(Form, Action)->isEnabled();
}

// Types into an edit on whichever page it stands, and finishes the entry.
inline void Fill(QWidget& Form, const QString& Name, const QString& Text)
{
    Form.activateWindow();
    ASSERT_TRUE(QTest::qWaitFor([&] { return QGuiApplication::focusWindow() == Form.windowHandle(); }));
    auto* Edit = Find<QLineEdit>(Form, Name);
    if (auto* Bound = dynamic_cast<IObjectControl*>(Edit))
        FocusDataProperty(Form, Bound->Binding().DataProperty());
    EnterText(Edit, Text);
    if (Text.isEmpty())
        Edit->clear();
    dynamic_cast<IPendingEntry*>(Edit)->CommitEntry();
}

inline TDataSet& RowsOf(QWidget& Form)
{
    const auto* Grid = Form.findChild<TGrid*>();
    Check(Grid, "No grid in " + Form.windowTitle());
    return *Grid->DataSet();
}

// The answer to a box that asks for a line of text.
inline auto Entering(const QString& Text)
{
    return [Text](TForm& Box) {
        Box.findChild<QLineEdit*>()->setText(Text);
        Box.CloseWith(mrOk);
    };
}
