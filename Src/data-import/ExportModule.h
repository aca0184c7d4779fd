#pragma once

#include <QString>

// Fetches the export module of the other program, and lets it write that program's data. Answers the folder
// with the files; empty when the user gives up. It raises before anything of ours has changed.
QString ExportFromOtherProgram();
