#pragma once

#include <QString>

// A stored sale that holds a pack.
struct TPackSale {
    int ID = -1; // none
    QString Name = {}; // its number alone may be the one that a new sale is about to get
};

// The latest sale of the pack but for the given one. None when
// the pack has come back from it: then it may be sold again.
TPackSale FindSaleOfPack(int PackID, int OtherThanSaleID = -1);
