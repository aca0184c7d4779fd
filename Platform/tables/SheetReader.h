#pragma once

#include <QStringList>

// The first sheet of a workbook, every cell as a text: numbers with a point, whatever their mask. It ends
// before the first empty row, and rows may differ in length. A file that is no such workbook raises.
using TSheetRows = QList<QStringList>;

TSheetRows ReadXls(const QString& FileName);
TSheetRows ReadXlsx(const QString& FileName);
