#pragma once

#include "Src/stock/counting/ArticleCount.h"

// The quick inventory counts some shelves while the pharmacy goes on selling from them. It is an open
// protocol: each difference becomes a line of it, and changes its lot, as soon as it is counted.

struct TQuickInventory {
    int TypeID = 12; // the protocol's type: 12 for free sale, 13 for the fund's goods, 14 for both
    QString Remark = {};
    QStringList Shelves = {}; // the shelves' IDs
    QStringList Groups = {};  // empty for all
};

void OpenQuickInventory(const TQuickInventory& Inventory); // raises when an inventory of either kind runs
int QuickInventoryID();            // the ID of the open protocol; 0 when there is none
void FinishQuickInventory(int ID); // raises when the protocol is no longer open

extern const char QuickInventoryIsOpen[];
extern const char NoQuickInventory[];

// Lots that belong to the open protocol, or only those that were counted, with the quantities before and now.
QString QuickInventoryLotsSql(bool CountedOnly);
bool IsOnCountedShelves(int ArticleID);

// The count of one article in the quick inventory, lot by lot.
class TQuickCount : public TArticleCount {
public:
    explicit TQuickCount(int ArticleID);

    bool IsOver() const override { return QuickInventoryID() != FProtocolID; }
    // Raises when goods of a changed lot were sold meanwhile, or when somebody else has counted any lot. The
    // count then has the present quantities.
    void Save() override;

private:
    int CountedAs() const; // a number in the protocol that changes with each count

    const int FProtocolID = QuickInventoryID();
    const int FWasCountedAs = CountedAs();
};
