#pragma once

// How many characters a printed line has, by the model and the paper as the local settings number them, with
// the workstation's two corrections.
int GetCashRegisterLineWidth(int CashRegisterType, int PaperIndex);
int GetN18FiscalDeviceLineWidth(int DeviceType, int PaperIndex);
