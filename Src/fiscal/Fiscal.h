#pragma once

#include "Src/fiscal/FiscalDeviceSettings.h"

class TForm;

void ConnectFiscal(); // once, when the program starts

// The windows of the fiscal device and its records, for whoever opens them.
TForm* NewN18WorkstationsForm();
TForm* NewN18EmployeePositionsForm();

// Reports, cash in and out, the user's operators; opens only for a device that passes its check.
void OpenN18FDOperations();

void PrintLastTicketDuplicate();

// What the reason of a storno depends on.
struct TStornoCase {
    QString SaleUNP = {};
    bool LowersPrices = false; // a line of the credit note has a price difference below 0
    bool ReturnsGoods = false; // a line of it has a smaller quantity
    bool HasInvoice = false;
};

// Asks for the reason and warns of what that reason requires; false when the cashier gives up.
bool SelectN18StornoType(const TStornoCase& Case, TFDStornoType& Type);
