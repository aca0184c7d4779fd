#pragma once

#include <QStringList>

class TDVReader;
class TDVWriter;

// A report on its way to another pharmacy: its row of the catalogue with the layout, as seven typed values,
// in a file (.RDX) or within another stream.

void ExportReportToFile(int ID, const QString& FileName);
void ExportReportByName(const QString& ReportName, TDVWriter& Writer);

// A report takes the place of one with the same name, whose number and
// right stay. All files are taken, or none. The user gets only what he may
// see, and is asked before he loses a layout that the pharmacy has changed.
void ImportReportFiles(const QStringList& FileNames);
void ImportReportFromStream(TDVReader& Reader); // joins the caller's unit of work, and asks nothing

// Imports the reports of an update. Layouts that the pharmacy has changed go into ReportsFolder first.
void ImportReportFilesOfPatch(const QStringList& FileNames);
QString ReportsFolder(); // made where it isn't there yet

QString ReadReportName(TDVReader& Reader); // reads the whole report, and takes nothing
