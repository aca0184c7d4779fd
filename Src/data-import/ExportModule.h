#pragma once

#include <QTemporaryDir>

#include <memory>

// Fetches the other program's export module, and lets it write that program's data. Answers the folder with
// the files, which nobody else can read and which is deleted with the answer. Null when the user gives up.
std::unique_ptr<QTemporaryDir> ExportFromOtherProgram();
