#pragma once

// What moves goods without a sale, as the rest of the program opens it.

class TForm;

// Inventories.
void StartOrShowInventory();
void EndInventory();
void StartQuickInventory();
void CountQuickInventory(); // with the counting program where that is installed
void EndQuickInventory();
TForm* NewOldInventoriesForm();
TForm* NewOldSalePriceProtocolsForm();

TForm* NewArticleAvailabilityForm();

// Consignment.
void ReturnConsignmentGoods();
void ShowConsignmentReports();
