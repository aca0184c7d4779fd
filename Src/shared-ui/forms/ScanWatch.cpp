#include "Src/shared-ui/forms/ScanWatch.h"

#include <algorithm>
#include <ranges>

bool HoldsCode(const TKeyPresses& Keys)
{
    return std::ranges::any_of(Keys | std::views::drop(ShortestCode),
                               [](const auto& Key) { return Key->text() == "\r"; });
}

TKeyPresses TScanWatch::See(const QKeyEvent& Key)
{
    if (Key.text().isEmpty())
        return {};
    // When a quick scanner sends equal digits, the second
    // looks like a repetition. Those of a held key are slower.
    constexpr int QuickestRepeatMs = 8;
    const quint64 Pause = Key.timestamp() - std::exchange(FLastKeyAt, Key.timestamp());
    if (Pause > ScannerPauseMs || (Key.isAutoRepeat() && Pause > QuickestRepeatMs))
        FKeys.clear();
    FKeys.emplace_back(Key.clone());
    return HoldsCode(FKeys) ? std::exchange(FKeys, {}) : TKeyPresses();
}
