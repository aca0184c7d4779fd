#pragma once

#include <functional>

class QObject;

// For what the program wants to ask by itself: nobody is asked while he works in a window, so the question
// waits until none is open. It goes with its owner.
void AskWhenIdle(QObject* Owner, const std::function<void()>& Question);
