#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"

#include <QDate>
#include <QString>

// The paper with which the pharmacy asks the fund to pay for a half-month: a row of RZOK_INVOICE. It is an
// invoice or a financial report, as the pharmacy is set up. Each half-month has one.
struct TFundInvoice {
    int ID = -1;
    qint64 No = 0; // 0 while the paper has no number
    QDate Date;
    int NoticeID = 0; // the notice whose electronic invoice this is a copy of

    bool IsStored() const { return ID > 0; }
};

bool ReportsWithInvoices();
EPatients PatientsOf(qint64 ReportNo); // an electronic invoice leaves foreign patients to another one
int DemandFundOffice(); // the pharmacy's regional office; raises when the pharmacy's number names none

// The stored paper of the period, or the next one as it would be. An electronic invoice for the period is
// taken over as its report.
TFundInvoice FindFundInvoice(QDate First, QDate Last);
void TakeOverElectronicInvoices(); // takes over all electronic invoices, so that notes can name them

// Inserts the paper, or gives a stored report its new number and date. Refuses a number that is taken. False
// when the user gives up before the first invoice.
bool IssueFundInvoice(TFundInvoice& Invoice, QDate First, QDate Last);
void PrintFundInvoice(const TFundInvoice& Invoice, QDate First);
