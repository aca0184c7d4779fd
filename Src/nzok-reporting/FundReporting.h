#pragma once

#include <QDate>

#include <functional>

class TForm;

// What the pharmacy tells the health fund: its claim of each half-month, the notices about it and the
// invoices.

void ConnectFundReporting(); // once, when the program starts

TForm* NewNZOKReportDocumentsForm(); // the month's end

// The report of a half-month on paper and as a file in a folder, and notes that correct it.
void ReportOnPaper();
void EditFundNote();

// What the state pays for the medicines of a month, to veterans and to those who suffered in a war.
void ReportVeterans();
void ReportWarSuffered();

// What it starts above its own floor: the papers of a half-month.
struct TFundReportingHooks {
    std::function<void(bool OfForeigners, bool IsCorrection, QDate First, QDate Last)> RunSpecification;
};
inline TFundReportingHooks FundReportingHooks;
