#pragma once

#include <QString>

class QMenu;

// Puts the reports of the catalogue, in their groups, above what the menu has, and the grid reports around
// it. From then on the menu follows the catalogue. Calling it again builds it anew.
void FillReportsMenu(QMenu& Reports);

QString WhyReportIsMissing(const QString& ReportName); // empty for one that can be run
