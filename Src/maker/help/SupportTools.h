#pragma once

#include <QString>

// Runs the second tool, which is fetched anew each time; closes it when it runs already.
void RunVNCSupportTool();

// A name as those tools take it behind their switches.
QString SanitizeForCommandLine(QString Text);
