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

inline bool IsShiftHeld() // and no other key
{
    return QGuiApplication::keyboardModifiers() == Qt::ShiftModifier;
}

// Serves actions that do something else while a key is held: then their captions are bold.
inline void EnableWithKeyWhen(bool (*IsKeyHeld)(), std::initializer_list<TAction*> Actions,
                              const std::function<bool()>& Condition)
{
    for (TAction* Action : Actions)
        Action->OnUpdate = [Action, Condition, IsKeyHeld] {
            QFont Font = Action->font();
            Font.setBold(IsKeyHeld());
            Action->setFont(Font);
            Action->setEnabled(Condition());
        };
}
