#pragma once

#include <QStringList>

#include <optional>

// The first sheet of a workbook, every cell as a text: numbers with a point, whatever their mask; only one of
// zeros, for codes, is heeded in the new format. The sheet ends behind the last title, and rows may differ in
// length; empty ones have none. A file that is no such workbook raises.
using TSheetRows = QList<QStringList>;

TSheetRows ReadXls(const QString& FileName);
TSheetRows ReadXlsx(const QString& FileName);

// The old format is read by a second run of the program, so that a damaged file can't take the first one
// down. The program's main function begins with this, and ends where there is an answer.
std::optional<int> RunAsXlsReader(int Count, char** Words);
