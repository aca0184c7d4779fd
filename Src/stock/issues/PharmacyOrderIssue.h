#pragma once

#include "Src/WS/chain/service/PharmacyOrders.h"

class TIzpisvane;

// As the chain's central store, this pharmacy serves another one's order. The lots are chosen here; the
// chain's service makes the documents of both.
struct TPharmacyOrderInvCorInfo {
    struct TItem {
        int ArticleID;
        int Quantity; // that the operator has granted, in atomic units
    };

    int OrderID = -1;
    int DelTypeID = 1;
    int StorePharmID = -1;
    int ClientPharmID = -1;
    QString StoreOperatorRemark = {};
    QList<TItem> Items = {};
    int SrcDocID = -1; // the protocol that the chain has made
};

// Takes the order's quantities from the oldest lots; answers a line for each that it couldn't fill.
QStringList ImportPharmacyOrder(TIzpisvane& Document, const TPharmacyOrderInvCorInfo& Order);

TCentralTransferInfo BuildCentralTransfer(const TIzpisvane& Document, const TPharmacyOrderInvCorInfo& Order);
