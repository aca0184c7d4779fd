#pragma once

#include <QDateTime>
#include <QStringList>

#include <vector>

// An order that went to the distributor. The folder of orders has it as a file, with its refusals, its last
// known status and its proforma beside it.
struct TSentOrder {
    QString Name; // the file's name
    QDateTime SentAt;
    QString Status;
    bool HasRefusals = false;
};

// Lists the orders of whole days. A Store of 0 stands for all.
std::vector<TSentOrder> ListSentOrders(QDate From, QDate To, int Store);

void KeepOrderStatus(const QString& OrderName, const QString& Status);

// Deletes an order with the files beside it. Raises when the order itself stays. Otherwise answers a sentence
// for each other file that couldn't be deleted.
QStringList DeleteSentOrder(const QString& OrderName);
