#pragma once

#include <QTemporaryDir>

#include <memory>

// Fetches the export module of the other program, and lets it write that program's data. Answers the folder
// with the files, which nobody else can read and which goes with the answer; none when the user gives up. It
// raises before anything of ours has changed.
std::unique_ptr<QTemporaryDir> ExportFromOtherProgram();
