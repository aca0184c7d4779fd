#pragma once

#include <QString>

#include <functional>

class TDatabase;

// Does work on a connection of its own, which nobody else uses meanwhile, while the user sees that it goes on
// and the windows stay alive. He may give it up: that stops the statement, and this raises EAbort.
//
//     DoLongWork(FDatabase, "Генериране на справка! Моля, изчакайте...", [&] { Query.Open(); });
void DoLongWork(TDatabase& Database, const QString& Message, const std::function<void()>& Work);
