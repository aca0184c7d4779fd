#pragma once

#include <QStringList>

class QIODevice;
class TDataSet;

// All rows as texts under the bold names of their fields. Without a name the sheet is called like the file.
// False, and no file, when no field is left.
bool ExportQueryToExcel(TDataSet& Rows, const QString& SheetName, const QString& FileName,
                        const QStringList& LeftOut = {});

// The bare sheet that suppliers take as an order file: the beginning, cells in any order, the end. Columns
// and rows count from 0.
void WriteXLSBegin(QIODevice& Stream, quint16 Build);
void WriteXLSNumber(QIODevice& Stream, quint16 Column, quint16 Row, double Value);
void WriteXLSText(QIODevice& Stream, quint16 Column, quint16 Row, const QString& Text);
void WriteXLSEnd(QIODevice& Stream);
