#pragma once

#include "Platform/settings/Secret.h"
#include "Platform/values/Errors.h"

#include <QList>

#include <functional>

// What the chain's pharmacies have of an article, as their central service knows it.

// Where the service is and who asks there. Any thread may use such a record.
struct TChainServer {
    QString Address; // "http://10.0.0.1:8080"
    QString UserName;
    TSecret Password;
    QString Namespace;                    // of its messages
    int Timeout = 300000;                 // ms for each question
    std::function<void()> OnWaiting = {}; // what it raises ends the question
};
TChainServer GetChainServer(); // read from the settings; call it in the main thread

// The service has no answer. The message says so to the user.
class EAvailability : public EError {
public:
    EAvailability(int Status, const QString& Reason);

    const int Status; // -1 no connection, 2 unknown user or wrong password, else the service's own
};

// An article in one pharmacy: free sale, for the fund, on consignment.
struct TCentralStockRow {
    struct TStore {
        int Quantity = 0; // in atomic units
        double Packs = 0;
        double SalePrice = 0;
        QString ExpiryDate;
    };

    int ArticleID = 0;
    int PharmID = 0;
    QString PharmName;
    QString ObjectState; // "OK", or why that pharmacy didn't answer
    TStore Stores[3];
};
using TCentralStock = QList<TCentralStockRow>;

// May run in any thread. Online the pharmacies themselves are asked, which takes longer.
TCentralStock CheckCentralAvailability(const TChainServer& Server, const QList<int>& Articles, bool Online);
