#pragma once

#include "Platform/db/Routines.h"
#include "Src/partners/agency/AgencyMessages.h"
#include "Src/partners/agency/AgencySettings.h"

// The drug agency keeps a register of the medicines that every pharmacy has. What it was told of each line of
// a document stands in SESPA_TRANSACTION, and each report mends what has changed since.

// The parameters that all the agency's procedures of a period take; without a period they mean any date.
TParams SespaParams(const TSespaPeriod& Period);

struct TSespaSending {
    int Sent = 0;
    int Problems = 0; // how many the agency has refused
    QString Failure;  // what stopped the report; the agency keeps what it was told before
};

// Tells the agency of the period. Takes back what is no longer true, of any date, sends what the agency
// lacks, a day at a time, and takes back what credit notes have returned. The user may stop it between two
// packages. Raises only before it begins: without the gateway, and while another workstation does the same.
TSespaSending SendSespaPeriodTransactions(const TSespaPeriod& Period);

int CountSespaTransactions(const TSespaPeriod& Period); // transactions that are still to be sent

// The last days. The period begins earlier when something of the last two months was never told: a holiday is
// longer than the usual period, and documents are entered late.
TSespaPeriod GetSespaDuePeriod();

// Ends a request to take a line back that got no answer, or was refused: the user says whether the agency has
// done it. If it hasn't, the next report asks again.
void SettleSespaStorno(int ToldID, bool IsDone);

// Notes what the agency has answered for lines that were sent; answers how many it has refused.
int StoreSespaAnswers(const QList<TIALTransaction>& Sent, const QList<TIALBriefTransactionInfo>& Answers,
                      bool OfPeriod = true);
