#pragma once

#include <functional>

class QWidget;

// Work runs when the user comes to the window from another one, in which he may have changed what this one
// shows.
void OnComingBack(QWidget& Window, std::function<void()> Work);
