#pragma once

#include "Src/WS/chain/service/ChainService.h"

// What the chain's other pharmacies have of the articles that are being ordered.

struct TOrderChainSites {
    QList<int> OrderPharmacyIDs; // those that take part
    QList<std::pair<int, QString>> Pharmacies;
};
TOrderChainSites OrderChainSites();

// Asks the other pharmacies about the articles and keeps the answer in ORDER_CHAIN_INFO, under the order's
// signature. Asked again, an article keeps what has been ordered of it.
struct TOrderChainQuestion {
    QList<int> ArticleIDs;
    QList<int> PharmacyIDs;
    QString Signature;
    int LocalClientID;
    QDateTime From, To; // the sales that count
};
void LoadOrderChainArticlesInfo(const TOrderChainQuestion& Question);
void DeleteOrderChainInfo(const QString& Signature); // when the order's window closes
