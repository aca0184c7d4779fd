#pragma once

#include <QSet>
#include <QStringList>

class TDatabase;
struct TPeers;

// What the workstations have said so far.
struct TTestimony {
    QSet<int> ConfirmedSales;      // by customer: the till saw the commit
    QSet<int> FinishedCustomers;   // their till has served another since
    QSet<int> ConfirmedDeliveries; // by number
};

// Holds the database, the journals of the cash registers, the books of the services and the testimony against
// each other, while the work goes on. A line for each fault.
QStringList Audit(TDatabase& Database, const QStringList& TillFolders, const TTestimony& Testimony,
                  TPeers& Peers);

// How far the sale of this customer has come; empty when it is complete.
QString StateOfSale(TDatabase& Database, const QString& TillFolder, int Customer);
