#pragma once

// The register of fiscal devices: a row for each pair of serial number and fiscal memory, with the count of
// its sales. "Current" is the device that last said who it is.

bool IsDeviceIdentified(); // whether it has told a valid serial number and that of its fiscal memory

int FindCurrentN18FiscalDeviceID(); // -1 when it is not registered

// Registers a device that isn't known yet. With a new fiscal
// memory, a device goes on with the count of its serial number.
int GetCurrentN18FiscalDeviceID();

// The next number of the device's count, from 1 to 9999999 and round again; drawn for good.
int DrawN18SaleNo(int DeviceID);

// Whether a restore has taken numbers back: the device may have sold more since than the database knows. The
// last document of the device then tells FindN18SaleCount how many sales these can have been at most, and the
// count goes on behind them.
bool IsN18SaleCountLost(int DeviceID);
void FindN18SaleCount(int DeviceID, int LastDocumentNo);

// Puts the operators under which the logged-in user works on the device into FDComSettings: the user's own
// where he has any, else those of the device.
void ApplyN18OperatorSettings(int DeviceID);
