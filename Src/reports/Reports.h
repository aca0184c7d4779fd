#pragma once

#include <QString>

class QObject;
class QWidget;
class TGrid;

// How the rest of the program prints a report of the catalogue. The context is what it prints, such as a
// document or a list; the report asks the user for everything else.
//
//     PreviewReport("Складова разписка", &Delivery);
void PreviewReport(const QString& Name, QObject* Context = nullptr, bool ShowPrintDialog = true);
void PrintReport(const QString& Name, QObject* Context = nullptr, bool ShowPrintDialog = false);

// The rows of a list window as they stand there, with what its filter says. Kind is a
// TNomenclatureReportContext::EKind.
//
//     void PrintRows() override { PreviewList("Лекари", TNomenclatureReportContext::Doctors, ServedGrid()); }
void PreviewList(const QString& Name, int Kind, TGrid& Grid);

// Makes the reports of this folder known; once, before the first one runs.
void InstallReports();

// Calls InstallReports and reads the catalogue; each time somebody has logged in.
void StartReports(QWidget* MainWindow);
void RefreshReports(); // reads the catalogue again
