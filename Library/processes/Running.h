#pragma once

#include "Platform/system/Process.h"

// Command lines as settings and the program's parts write them: the program, in double quotes when its path
// has spaces, and its arguments. Visible shows its window. For a start with a wait window there is TDVExec.

// Waits without a limit and gives the exit code, -1 when the program could not be started.
int ExecAndWait(const QString& CommandLine, bool Visible, const QString& Folder = {});

bool ExecNoWait(const QString& CommandLine, bool Visible, const QString& Folder = {});

// Doesn't wait either. Process tells what becomes of the program.
bool StartProcess(const QString& CommandLine, bool Visible, TProcess& Process, const QString& Folder = {});

// Waits for a program that has no window of its own. The user may stop it: then this is false.
bool WaitForHidden(TProcess& Process, const QString& Message);
