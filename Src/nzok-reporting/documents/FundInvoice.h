#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"

#include <QDate>
#include <QString>

// The paper with which the pharmacy asks the fund to pay for a half-month, a row of RZOK_INVOICE: an invoice
// or a financial report, as the pharmacy is set up. A half-month has one.
struct TFundInvoice {
    int ID = -1;
    qint64 No = 0; // 0 while it has none
    QDate Date;
    int NoticeID = 0; // whose electronic invoice it copies

    bool IsStored() const { return ID > 0; }
};

bool ReportsWithInvoices();
EPatients PatientsOf(qint64 ReportNo); // an electronic invoice leaves the foreigners to another
int DemandFundOffice(); // of the pharmacy; raises when its number names none

// The stored one, or what the next would be. An electronic invoice of the period is taken over as its report.
TFundInvoice FindFundInvoice(QDate First, QDate Last);
void TakeOverElectronicInvoices(); // all of them, so that a note can name one

// Inserts it, or gives a stored report its new number and date. Refuses a number that is taken. False when
// the user gives up before the first invoice.
bool IssueFundInvoice(TFundInvoice& Invoice, QDate First, QDate Last);
void PrintFundInvoice(const TFundInvoice& Invoice, QDate First);
