#pragma once

#include "Src/report-catalogue/fund/Ot4etPoNZOKDialog.h"

// The pharmacy's half-monthly report to the fund, or its correction. Its period, its filter and the numbers
// of the invoice and the contract reach the report in SharedReportParameters().
void RunNZOKSpecification(TOt4etPoNZOKDialog::EKind Kind, bool IsCorrection);

// Run once, when the program starts: lets the window of a half-month open these reports with its own period,
// and fills SpecificationHooks.
void ConnectNZOKSpecifications();

// The title of the report in its present form, or in that of a period that begins on the day.
QString NZOKSpecificationTitle(TOt4etPoNZOKDialog::EKind Kind, bool IsCorrection, QDate Start = {});

// True while RunNZOKSpecification prints: the report's questions have been asked by then.
inline bool IsNZOKSpecificationRunning = false;

// The list of the dispensed prescriptions with all that is known of each. It asks for its period by itself.
void RunExtendedSpecification(TOt4etPoNZOKDialog::EKind Kind);
inline bool IsNZOKSpecificationExtended = false; // true while the above prints

// What the report says of the pharmacy's invoice for the same period.
struct TFundInvoiceData {
    QString InvoiceNo, ContractNo, CorInvoiceNo, PharmacyNo;
    QDate InvoiceDate, ContractDate, CorInvoiceDate;
};

// Functions that the exchange with the fund brings.
struct TSpecificationHooks {
    // Raises when the file can't be read.
    std::function<TFundInvoiceData(int FileStoreID)> ReadStoredFundEInvoice;
    // Fetches the fund's list of that half-month where it is missing; false when it stays so.
    std::function<bool(QDate Day)> EnsureNZOKArticleUpdateForPeriod;
    // Changes the general options; true for OK.
    std::function<bool()> ExecuteNZOKSpecDataDialog;
};
inline TSpecificationHooks SpecificationHooks;
