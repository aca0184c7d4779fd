#pragma once

#include <QString>

// What Qt doesn't tell of the machine.
quint64 PhysicalMemory(); // in bytes
QString SystemUserName(); // a container may know only his number
QString SystemEdition();  // "Professional"; empty where there are no editions

// Lets a program that we are about to call put its window before ours.
void AllowOthersToFront();

// A folder of the user by the name that Windows gives it:
// "Desktop", "Personal", "AppData", "Local AppData", ...
QString ShellFolder(const QString& Name);
