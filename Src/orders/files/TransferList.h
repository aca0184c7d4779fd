#pragma once

#include "Src/orders/lines/Wanted.h"

// Articles that were taken out of one order and wait for another, whichever window that is: a list of the
// workstation, in which an article stands once.
bool IsTransferListThere();
std::vector<TWanted> ReadTransferList(QStringList& Unreadable); // lines that name no article and quantity
int ParkedQuantity(int ArticleID);                              // 0: it isn't in the list
void Park(int ArticleID, int Quantity);                         // or adds to what is there
void WriteTransferList(const std::vector<TWanted>& Articles);   // an empty one is no file
