#pragma once

#include "Platform/values/Errors.h"

#include <functional>

// Asks somebody else for what must happen once: an order, points, a report. Note puts down beforehand that it
// is under way, so that a lost answer or a crash leaves a trace. Forget takes that back, but only after a
// failure that has surely done nothing.
//
//     AskOnce([&] { Order.Remember(Name); }, [&] { return Service.Send(Order); }, [&] { Order.Forget(); });
//
// Whoever finds such a note asks what has become of the request, or makes the same one under its number. When
// that is refused, it says nothing about the first: the note stays.
template <typename TAsk>
auto AskOnce(const std::function<void()>& Note, const TAsk& Ask, const std::function<void()>& Forget)
{
    Note();
    try {
        return Ask();
    } catch (const EError& Failure) {
        if (!Failure.MayBeDone())
            Forget();
        throw;
    }
}
