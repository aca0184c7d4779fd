#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

#include <vector>

class TForm;

// Goods are ordered from suppliers: by file, from the distributor's server and from ordering services.

void ConnectOrders(); // once, when the program starts

// Each opens the order that is open already, an unfinished one, or another.
void OpenSupplierOrder();
void OpenDistributorOrder(bool AsksStock = true); // whether he has what is added, of his server

struct TWanted;
// Hands goods over, by the distributor's codes, to an order for that store. Answers what that doesn't take.
std::vector<TWanted> OrderFromDistributor(const std::vector<TWanted>& Wanted, TDeliveryKind Store);

// The distributor answers an order with delivery files, which his server hands out once.
void CheckInternetOrder();        // asks for them now, and offers them for receiving
void OfferWaitingDeliveryFiles(); // those that have come already

void StartInternetOrders(); // with a choice: with whom, and what

TForm* NewSentOrdersForm();
TForm* NewServiceOrdersForm(); // the same for ordering services
void CheckDueRebate();
void ShowOrderedShare();
void OpenOnlineClaims();
