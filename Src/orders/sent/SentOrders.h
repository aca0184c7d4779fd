#pragma once

#include <QDateTime>
#include <QStringList>

#include <vector>

// What was ordered from the distributor, and what he answered, lies in the folder of orders: each order as a
// file, with its refusals, its last known status and its proforma beside it.
struct TSentOrder {
    QString Name; // of its file
    QDateTime SentAt;
    QString Status;
    bool HasRefusals = false;
};

// Of whole days; Store 0 is all.
std::vector<TSentOrder> ListSentOrders(QDate From, QDate To, int Store);

void KeepOrderStatus(const QString& OrderName, const QString& Status);

// Raises when the order itself stays; otherwise answers what else couldn't be deleted, a sentence each.
QStringList DeleteSentOrder(const QString& OrderName);
