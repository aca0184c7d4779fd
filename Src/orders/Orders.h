#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

#include <vector>

class TForm;

// Goods are ordered from suppliers: by file, from the distributor's server and from ordering services.

void ConnectOrders(); // called once, when the program starts

// Both show the order that is open already, or else offer an unfinished one, a stored one or a new one.
void OpenSupplierOrder();
// AsksStock: asks the distributor's server whether he has what is added.
void OpenDistributorOrder(bool AsksStock = true);

struct TWanted;
// Hands goods over, by the distributor's codes, to an order for
// that store. Answers the goods that the order doesn't take.
std::vector<TWanted> OrderFromDistributor(const std::vector<TWanted>& Wanted, TDeliveryKind Store);

// The distributor answers an order with delivery files, which his server hands out once.
void CheckInternetOrder();        // asks for files now, and offers them for receiving
void OfferWaitingDeliveryFiles(); // offers the files that have come already

void StartInternetOrders(); // lets the user choose the supplier, and what to do

TForm* NewSentOrdersForm();
TForm* NewServiceOrdersForm(); // orders that went to ordering services
void CheckDueRebate();
void ShowOrderedShare();
void OpenOnlineClaims();
