#pragma once

#include "Src/fiscal/FiscalDeviceSettings.h"

// Marks a sale as refunded, inside the caller's unit of work (lkSales). PrintReceipt does it together with a
// storno receipt; a credit note that gets no receipt does it when it is saved.
void MarkN18SaleStorned(int SaleID, bool FreePrescriptionNo);

// What the device must be told of the sale that it refunds.
TFiscalDeviceStornoSettings BuildN18StornoSettings(int SaleID, TFDStornoType Type);

int GetSaleCorrectionCount(int SaleID);

// Lets the user choose one of the sale's credit notes.
bool SelectSaleStornoDocument(int SaleID, int& SaleCorrectionID);
