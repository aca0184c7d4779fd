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

    const bool FOrders; // else the store's stock is only shown
};

// As much of the line as the store has beside what it is asked for already.
void MoveToStore(TOrderLine& Line, double PacksInStore);
