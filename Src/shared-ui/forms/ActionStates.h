#pragma once

#include "Platform/forms/Action.h"

// The actions are enabled as long as the condition holds.
inline void EnableWhen(std::initializer_list<TAction*> Actions, const std::function<bool()>& Condition)
{
    for (TAction* Action : Actions)
        Action->OnUpdate = [Action, Condition] { Action->setEnabled(Condition()); };
}
