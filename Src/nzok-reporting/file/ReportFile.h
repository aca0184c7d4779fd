#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"

// The fund's own form of the monthly report, an XML file. What is written there knows attributes and nothing
// else; what may be wrong with the values is the business of ReportChecks.

// What the file says of itself.
struct TReportHead {
    QString InvoiceNo = {}; // of the period's invoice or financial report; empty before there is one
    QDate InvoiceDate = {};
    bool IsElectronic = false; // the fund then gives the numbers
    QDate First, Last;
};

struct TReportTotals {
    Currency GrandTotal, TotalValueOfDrugs; // of all prescriptions, and what the fund owes
};
TReportTotals TotalsOf(const TFundClaim& Claim);

// The pharmacy's number as the fund writes it: 2203000001 is 223000001. Empty when it is none.
QString GetPharmacyRegistrationNo(const QString& PharmacyNo);

QByteArray WriteFundReport(const TFundClaim& Claim, const TReportHead& Head);

// A quantity in the fund's packs, where the pharmacy reports in those; a rest of a pack is cut off.
int ReportedQuantity(int Units, const TFundClaim::TLine& Line);

// The prescriber's numbers of a prescription from the health system are the national ones.
QString ReportedBookletNo(const TFundClaim::TPrescription& Prescription, QDate First);
bool HasBookletNo(const TFundClaim::TPrescription& Prescription);
