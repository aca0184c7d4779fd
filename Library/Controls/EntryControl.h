#pragma once

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Form.h"
#include "Platform/forms/Guard.h"

#include <QAbstractScrollArea>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QToolTip>

#include <concepts>

// Told after a value changed; raising refuses the change and keeps the user in the control.
using TValueChanged = std::function<void(const QVariant& OldValue, const QVariant& NewValue)>;

// True while a control that refused its text takes the focus back: the control that loses it again has
// nothing to take over.
inline bool IsFocusTakenBack = false;

// What every entry control of the house does, over any widget of the toolkit: it takes the focus colour while
// it has the focus, Enter moves on like Tab and Shift+Enter back, and leaving it makes its text a value. When
// that fails, the user is told and stays in the control with all text selected.
template <typename TWidget>
class TEntryControl : public TWidget, public IPendingEntry {
public:
    using TWidget::TWidget;

    bool EnterAsTab = true;
    QColor FocusColor = QToolTip::palette().color(QPalette::ToolTipBase);

    bool CommitEntry() override
    {
        if (!FInside)
            return true;
        const bool Taken = Guarded([this] { Leaving(); }, [this] { KeepFocus(); });
        if (Taken)
            Entered();
        return Taken;
    }

    // A wrong text is red while the user is elsewhere.
    void MarkWrong(bool IsWrong)
    {
        if (IsWrong != FIsWrong)
            ShowState(FShowsFocus, IsWrong);
    }

protected:
    virtual void Entered() {} // called when the focus has come, or the value was taken over
    virtual void Leaving() {} // makes the text a value; raises to refuse it

    void focusInEvent(QFocusEvent* Event) override
    {
        TWidget::focusInEvent(Event);
        ShowFocus(true);
        if (!std::exchange(FInside, true))
            Entered();
    }

    // The focus may have been moved on while a message stood in front; nobody is told of that.
    bool event(QEvent* Event) override
    {
        if (Event->type() == QEvent::WindowActivate && this->window()->focusWidget() != this)
            ShowFocus(false);
        return TWidget::event(Event);
    }

    void focusOutEvent(QFocusEvent* Event) override
    {
        TWidget::focusOutEvent(Event);
        // Another program, a message or an own list in front of the window is no leaving.
        const Qt::FocusReason Reason = Event->reason();
        if (Reason == Qt::ActiveWindowFocusReason || Reason == Qt::PopupFocusReason || !FInside)
            return;
        if (IsFocusTakenBack)
            return ShowFocus(false);
        FInside = false;
        if (Guarded([this] { Leaving(); }, [this] { KeepFocus(); }))
            ShowFocus(false);
    }

    // The wheel scrolls the window, not a choice that happens to lie under the mouse.
    void wheelEvent(QWheelEvent* Event) override
    {
        if (std::derived_from<TWidget, QAbstractScrollArea> || this->hasFocus())
            TWidget::wheelEvent(Event);
        else
            Event->ignore();
    }

    void keyPressEvent(QKeyEvent* Event) override
    {
        const Qt::KeyboardModifiers Held = Event->modifiers() & ~Qt::KeypadModifier;
        if (EnterAsTab && IsEnter(*Event) && (Held == Qt::NoModifier || Held == Qt::ShiftModifier)) {
            this->focusNextPrevChild(Held == Qt::NoModifier);
            if (Held == Qt::NoModifier)
                PassButtons(*this);
            Event->accept();
            return;
        }
        TWidget::keyPressEvent(Event);
    }

private:
    void ShowFocus(bool Focused)
    {
        if (Focused != FShowsFocus)
            ShowState(Focused, FIsWrong);
    }

    void ShowState(bool Focused, bool IsWrong)
    {
        QPalette Colors = this->palette();
        if (!FShowsFocus && !FIsWrong)
            FNormalColor = Colors.color(QPalette::Active, QPalette::Base);
        FShowsFocus = Focused;
        FIsWrong = IsWrong;
        const QColor Base = Focused ? FocusColor : IsWrong ? QColor(255, 170, 170) : FNormalColor;
        for (const auto Group : {QPalette::Active, QPalette::Inactive}) // a disabled one stays grey
            Colors.setColor(Group, QPalette::Base, Base);
        this->setPalette(Colors);
    }

    void KeepFocus()
    {
        FInside = true;
        if constexpr (requires { this->selectAll(); })
            this->selectAll();
        const QScopedValueRollback TakenBack(IsFocusTakenBack, true);
        this->setFocus(Qt::OtherFocusReason);
    }

    bool FInside = false;
    bool FShowsFocus = false;
    bool FIsWrong = false;
    QColor FNormalColor; // of the background while it shows neither
};
