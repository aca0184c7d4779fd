#pragma once

#include "Src/stock/counting/ArticleCount.h"

// The full inventory, one for all workstations. Its articles can't be sold or moved while it runs; what is
// found of them is kept as differences, and the lots change only when it is finished.

// False, and nothing written, when an inventory of either kind was begun meanwhile.
bool StartInventory(const QList<int>& ArticleIDs, TCountedStore Store);
TCountedStore InventoryStore();

QString InventoryRemark();
void SetInventoryRemark(const QString& Remark); // cut to what a protocol holds

// All or nothing: when it fails, the inventory runs on with all that was counted.
void FinishInventory();
QString InventoryBackupFileName();

// The count of one article in it.
class TInventorisationItem : public TArticleCount {
public:
    explicit TInventorisationItem(int ArticleID);

    void FindNothing();
    void FindAsBooked();

    bool IsOver() const override;
    void Save() override;
    void SaveQuietly(); // one of many: the caller tells the other workstations at the end

private:
    void Store(const TCountedLots& Row) const;
};
