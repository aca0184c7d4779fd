#pragma once

#include "Platform/forms/Action.h"
#include "Platform/forms/Form.h"

#include <QApplication>
#include <QLayout>

// A piece that several windows are made of, written like a window: with CONTROL, ACTION and Lay. The keys of
// its actions work while the focus is inside it, and leave what the user is typing as it is.
class TFormPart : public QWidget {
protected:
    void Lay(const TLayoutRows& Rows)
    {
        setLayout(MakeLayout(Rows));
        layout()->setContentsMargins({});
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum);
    }

    template <typename TControl>
    TControl* TakeControl(const char* Name, TControl* Control)
    {
        Control->setParent(this);
        Control->setObjectName(Name);
        return Control;
    }

    TAction* MakeAction(const char* Name, const char* Caption, const char* Shortcut,
                        std::function<void()> Handler)
    {
        auto* Action = new TAction(Name, Caption, Shortcut, std::move(Handler), this);
        Action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        addAction(Action);
        return Action;
    }

    // Takes over what is being typed, before an action that needs it. False when it was refused.
    static bool CommitFocused()
    {
        auto* Entry = dynamic_cast<IPendingEntry*>(QApplication::focusWidget());
        return !Entry || Entry->CommitEntry();
    }
};
