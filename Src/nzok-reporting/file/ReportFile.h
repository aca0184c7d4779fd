#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"

// The fund's own form of the monthly report: an XML file that holds all its values in attributes. Wrong
// values are found by ReportChecks, not here.

// The head of the file.
struct TReportHead {
    // The number of the period's invoice or financial report; empty before there is one.
    QString InvoiceNo = {};
    QDate InvoiceDate = {};
    bool IsElectronic = false; // the fund numbers the document itself
    QDate First, Last;
};

struct TReportTotals {
    Currency GrandTotal, TotalValueOfDrugs; // the worth of all prescriptions, and what the fund owes
};
TReportTotals TotalsOf(const TFundClaim& Claim);

// The pharmacy's number as the fund writes it: 223000001
// for 2203000001. Empty when the text is no such number.
QString GetPharmacyRegistrationNo(const QString& PharmacyNo);

QByteArray WriteFundReport(const TFundClaim& Claim, const TReportHead& Head);

// A quantity in the fund's packs, if the pharmacy reports in these. A rest of a pack is cut off.
int ReportedQuantity(int Units, const TFundClaim::TLine& Line);

// The number of the patient's booklet, in the form that
// the fund takes in the half-month that begins on First.
QString ReportedBookletNo(const TFundClaim::TPrescription& Prescription, QDate First);
bool HasBookletNo(const TFundClaim::TPrescription& Prescription);
