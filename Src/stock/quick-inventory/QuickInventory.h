#pragma once

#include "Src/stock/counting/ArticleCount.h"

// The quick inventory counts some shelves while the pharmacy goes on selling from them. It is an open
// protocol: each difference becomes a line of it, and changes its lot, as soon as it is counted.

struct TQuickInventory {
    int TypeID = 12; // of the protocol: 12 free sale, 13 the fund's goods, 14 both
    QString Remark = {};
    QStringList Shelves = {}; // IDs
    QStringList Groups = {};  // none: all
};

void OpenQuickInventory(const TQuickInventory& Inventory); // raises when one of either kind runs
int QuickInventoryID();                                    // of the open protocol; 0 without one
void FinishQuickInventory(int ID);                         // raises when it is no longer open

extern const char QuickInventoryIsOpen[];
extern const char NoQuickInventory[];

// The lots that the open protocol is to count or has counted, with what they held before and hold now.
QString QuickInventoryLotsSql(bool CountedOnly);
bool IsOnCountedShelves(int ArticleID);

// The count of one article in it, lot by lot.
class TQuickCount : public TArticleCount {
public:
    explicit TQuickCount(int ArticleID);

    bool IsOver() const override { return QuickInventoryID() != FProtocolID; }
    // Where a changed lot was sold from meanwhile, or any was counted by somebody else, it takes over what is
    // left now and raises.
    void Save() override;

private:
    int CountedAs() const; // in the protocol; another number with each count

    const int FProtocolID = QuickInventoryID();
    const int FWasCountedAs = CountedAs();
};
