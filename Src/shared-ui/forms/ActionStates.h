#pragma once

#include "Platform/forms/Action.h"

#include <QGuiApplication>

// The actions are enabled as long as the condition holds.
inline void EnableWhen(std::initializer_list<TAction*> Actions, const std::function<bool()>& Condition)
{
    for (TAction* Action : Actions)
        Action->OnUpdate = [Action, Condition] { Action->setEnabled(Condition()); };
}

inline bool IsCtrlHeld()
{
    return QGuiApplication::keyboardModifiers() & Qt::ControlModifier;
}

// The same for actions that do more with Ctrl: meanwhile their captions are bold.
inline void EnableWithCtrlWhen(std::initializer_list<TAction*> Actions,
                               const std::function<bool()>& Condition)
{
    for (TAction* Action : Actions)
        Action->OnUpdate = [Action, Condition] {
            QFont Font = Action->font();
            Font.setBold(IsCtrlHeld());
            Action->setFont(Font);
            Action->setEnabled(Condition());
        };
}
