#pragma once

#include "Src/stock/counting/ArticleCount.h"

// The full inventory, one for all workstations. Its articles can't be sold or moved while it runs; what is
// found of them is kept as differences, and the lots change only when the inventory is finished.

// False, and nothing written, when an inventory of either kind was begun meanwhile.
bool StartInventory(const QList<int>& ArticleIDs, TCountedStore Store);
TCountedStore InventoryStore();

QString InventoryRemark();
void SetInventoryRemark(const QString& Remark); // a remark that is too long for a protocol is cut

// Works as a whole: when it fails, the inventory goes on with all that was counted.
void FinishInventory();
QString InventoryBackupFileName();

// The count of one article in the full inventory.
class TInventorisationItem : public TArticleCount {
public:
    explicit TInventorisationItem(int ArticleID);

    void FindNothing();
    void FindAsBooked();

    bool IsOver() const override;
    void Save() override;
    void SaveQuietly(); // for one of many articles: the caller tells the other workstations at the end

private:
    void Store(const TCountedLots& Row) const;
};
