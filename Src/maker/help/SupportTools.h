#pragma once

#include <QString>

// The second tool: fetched anew each time, and closed when it runs already.
void RunVNCSupportTool();

// A name as those tools take it behind their switches.
QString SanitizeForCommandLine(QString Text);
