#pragma once

// A stored sale that holds a pack.
struct TPackSale {
    int ID = -1; // none
    int DocumentNo = 0;
};

// The latest other one, unless the pack has come back from it: then it may be sold again.
TPackSale FindSaleOfPack(int PackID, int OtherThanSaleID = -1);
