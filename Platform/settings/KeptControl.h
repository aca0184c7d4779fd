#pragma once

#include "Platform/settings/Settings.h"

// A control that knows itself what to remember from one opening of its window to the next, such as the
// columns of a grid. It writes to the key of the window under names that begin with its own.
class IKeptControl {
public:
    virtual ~IKeptControl() = default;
    virtual void StoreSettings(TSettings& R) const = 0;
    virtual void RestoreSettings(const TSettings& R) = 0;
};
