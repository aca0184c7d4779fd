#pragma once

#include <QString>

class QObject;

// How the rest of the program prints a report of the catalogue. The context is what it prints, such as a
// document or a list; the report asks the user for everything else.
//
//     PreviewReport("Складова разписка", &Delivery);
void PreviewReport(const QString& Name, QObject* Context = nullptr, bool ShowPrintDialog = true);
void PrintReport(const QString& Name, QObject* Context = nullptr, bool ShowPrintDialog = false);

// Makes the reports of this folder known; once, before the first one runs.
void InstallReports();
