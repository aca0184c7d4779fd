#pragma once

#include <QDate>

#include <functional>

class TForm;

// What the pharmacy tells the health fund: its claim of
// each half-month, the notices about it and the invoices.

void ConnectFundReporting(); // called once, when the program starts

TForm* NewNZOKReportDocumentsForm(); // the window for the end of a half-month

// For pharmacies that report on paper: the report of a half-month
// with its file in a folder, and notes that correct it.
void ReportOnPaper();
void EditFundNote();

// Reports what the state pays for the medicines of a month, to veterans and to people who suffered in a war.
void ReportVeterans();
void ReportWarSuffered();

// What this folder starts above its own floor: the papers of a half-month.
struct TFundReportingHooks {
    std::function<void(bool OfForeigners, bool IsCorrection, QDate First, QDate Last)> RunSpecification;
};
inline TFundReportingHooks FundReportingHooks;
