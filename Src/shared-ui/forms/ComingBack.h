#pragma once

#include <functional>

class QObject;
class QWidget;

// Runs the work soon, unless a dialog is open by then.
void CallWhenFree(QObject* Context, const std::function<void()>& Work);

// Runs the work when the user comes back to the window from another one, in which he may have changed what
// this one shows.
void OnComingBack(QWidget& Window, std::function<void()> Work);
