#pragma once

#include <QSet>
#include <QStringList>

class TDatabase;
struct TPeers;

// What the workstations have reported so far.
struct TTestimony {
    QSet<int> ConfirmedSales;      // customers whose sale the till saw committed
    QSet<int> FinishedCustomers;   // customers after whom the till has served another one
    QSet<int> ConfirmedDeliveries; // numbers of deliveries
};

// Compares the database, the journals of the cash registers, the books of the services and the workstations'
// reports with each other, while the work goes on. Answers a line for each fault.
QStringList Audit(TDatabase& Database, const QStringList& TillFolders, const TTestimony& Testimony,
                  TPeers& Peers);

// How far this customer's sale has come; empty when it is complete.
QString StateOfSale(TDatabase& Database, const QString& TillFolder, int Customer);
