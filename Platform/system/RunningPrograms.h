#pragma once

#include <QString>

// Other programs on this computer, by the name of their file in any letter case.

bool IsProcessRunning(const QString& FileName);
bool TerminateProcessByName(const QString& FileName); // all of that name; true when none has refused
