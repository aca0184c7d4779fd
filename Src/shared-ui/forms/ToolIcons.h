#pragma once

#include <QIcon>

// Pictures of toolbars, drawn as lines: sharp at every size and scaling, in the colours of the system
// and the green of our own. An unknown name is an error.
QIcon ToolIcon(const QString& Name);

// A pharmacy's cross, for the program's windows and the task bar.
QIcon ProgramIcon();
