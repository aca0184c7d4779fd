#pragma once

#include "Src/orders/chain/ChainAddOn.h"

// What the chain's central store has of the order's articles, and how much of each is ordered there instead
// of from a supplier.
class TCentralStoreGoods : public TChainAddOn {
public:
    explicit TCentralStoreGoods(TOrderForm& Window);

    bool MayBeZero(const TOrderLine& Line) const override { return Line.FromStore > 0; }
    bool OpenCell(const QString& Column) override { return Column == "CENTRAL_STORE_ORDERED"; }
    bool BeforeSave() override;
    void FillSendMenu(QMenu& Menu) override;

private:
    ACTION(acCheckCentralStoreQuantities, "Провери наличност в Централен склад", "");
    ACTION(acTransferToCentralStoreOrdered, "Прехвърли поръчано към Централен склад", "");
    ACTION(acSendCentralStoreOrder, "Към Централен склад", "");

    void acCheckCentralStoreQuantitiesExecute();
    void acTransferToCentralStoreOrderedExecute();
    void acSendCentralStoreOrderExecute() { Send(); }
    bool Send(); // false when the user gave up

    const bool FOrders; // when false, the window only shows the central store's stock
};

// Orders from the central store as much of the line as it has, beside what is ordered there already.
void MoveToStore(TOrderLine& Line, double PacksInStore);
