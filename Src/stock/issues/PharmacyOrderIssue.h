#pragma once

#include "Src/WS/chain/service/PharmacyOrders.h"

class TIzpisvane;

// An order of another pharmacy that this one serves as the chain's central store. The lots are chosen here,
// and the chain's service makes the documents of both pharmacies.
struct TPharmacyOrderInvCorInfo {
    struct TItem {
        int ArticleID;
        int Quantity; // granted by the operator, in atomic units
    };

    int OrderID = -1;
    int DelTypeID = 1;
    int StorePharmID = -1;
    int ClientPharmID = -1;
    QString StoreOperatorRemark = {};
    QList<TItem> Items = {};
    int SrcDocID = -1; // the protocol that the chain has made
};

// Takes the ordered quantities from the oldest lots. Answers a line for each quantity that they don't cover.
QStringList ImportPharmacyOrder(TIzpisvane& Document, const TPharmacyOrderInvCorInfo& Order);

TCentralTransferInfo BuildCentralTransfer(const TIzpisvane& Document, const TPharmacyOrderInvCorInfo& Order);
