#pragma once

#include <QString>

// A stored sale that holds a pack.
struct TPackSale {
    int ID = -1; // none
    QString Name = {}; // its number alone may be the one that a new sale is about to get
};

// The latest other one, unless the pack has come back from it: then it may be sold again.
TPackSale FindSaleOfPack(int PackID, int OtherThanSaleID = -1);
