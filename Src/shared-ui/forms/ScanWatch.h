#pragma once

#include "Platform/forms/EnterKey.h"

#include <deque>
#include <memory>

using TKeyPresses = std::deque<std::unique_ptr<QKeyEvent>>;

constexpr int ShortestCode = 6; // anything shorter was typed by hand

bool HoldsCode(const TKeyPresses& Keys); // with its Enter

// Tells a scanner from a hand, by its speed, in a window that has no field for codes.
class TScanWatch {
public:
    TKeyPresses See(const QKeyEvent& Key); // all keys of a code when this is its Enter, else none

private:
    TKeyPresses FKeys;
    quint64 FLastKeyAt = 0;
};
