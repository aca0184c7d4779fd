#pragma once

#include "Src/orders/lines/Wanted.h"

// Articles that were taken out of one order and wait for another, in whichever window. The workstation has
// one such list, and an article stands in it once.
bool IsTransferListThere();
std::vector<TWanted> ReadTransferList(QStringList& Unreadable); // gets lines that can't be read
int ParkedQuantity(int ArticleID);                            // 0 when the article isn't in the list
void Park(int ArticleID, int Quantity);                       // adds to the quantity that is there
void WriteTransferList(const std::vector<TWanted>& Articles); // deletes the file when there are none
