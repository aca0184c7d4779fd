#pragma once

#include "Src/WS/gateway/GatewayCalls.h"

// The drug agency's register of stocks. The caller builds the requests and reads the replies.

TXMLDocument GetIALArticlesList(const TXMLDocument& Request);
// A reply that names transactions counts with an envelope or
// without one: what the agency has taken isn't sent again.
TXMLDocument SendIALBulkTransactions(const TXMLDocument& Request);
void SendIALStornTransaction(const TXMLDocument& Request);
QString SendIALZeroReport(const TXMLDocument& Request); // answers the report's number

struct TIALErrorStatus {
    QString Status;
    QString Description;
};
QList<TIALErrorStatus> GetIALErrorStatuses();

enum TIALNomenclature { inWholesalers, inRecipients, inPharmacies };
TXMLDocument GetIALNomenclatureList(TIALNomenclature Which, const TXMLDocument& Request);

// Takes lines with a field's name, a tab and its value; other lines are left out.
TXMLDocument BuildIALFiltersDocument(const QStringList& Lines);
