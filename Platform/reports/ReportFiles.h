#pragma once

#include "Platform/reports/ReportPages.h"
#include "Platform/tables/TextTable.h"

class QPrinter;

// Where the pages of a report can go. Each raises when it can't be written or printed, and EAbort when the
// user gives up waiting.

int MakeAllPages(TReportPages& Pages); // answers how many there are

// Pages count from 1; To 0 means the last. A printer without a tray of the name that the layout asks for
// takes the first page from its usual one.
void PrintPages(TReportPages& Pages, QPrinter& Printer, int From = 1, int To = 0);

void SavePdf(TReportPages& Pages, const QString& Path);

// Writes the pages as one table for other programs: SaveTable(Pages, "Справка.xls", ToXls);
void SaveTable(TReportPages& Pages, const QString& Path, QByteArray (*Format)(const TTextTable& Table));

// Turns pages made for a matrix printer into lines of signs. Form feeds part the pages.
QString MatrixText(TReportPages& Pages);
