#pragma once

#include <functional>

class QObject;

// Asks something that the program wants to know by itself. Nobody is asked while he works in a window, so the
// question waits until none is open. It goes with its owner.
void AskWhenIdle(QObject* Owner, const std::function<void()>& Question);
