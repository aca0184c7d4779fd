#pragma once

#include "Platform/grid/GridTable.h"

#include <QString>

class TGrid;

// A grid as a file for other programs. Several selected rows,
// or a selected part, go alone; otherwise everything does.
enum class EExport { Xls, Rtf, Html, Txt, Csv };

void ExportGrid(const TGrid& Grid, const QString& Path, EExport Format);

// The name's ending tells the format. A name with none of these gets ".xls" behind it.
void ExportGrid(const TGrid& Grid, const QString& Path);

// Plain text: what the grid shows.
QByteArray ToTxt(const TGridTable& Table);
QByteArray ToCsv(const TGridTable& Table);

QString TabbedText(const TGridTable& Table); // the rows alone, for the clipboard
