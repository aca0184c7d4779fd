#pragma once

#include <QList>
#include <QString>

// The register of fiscal devices: a row for each pair of serial number and fiscal memory, with the count of
// its sales. "Current" is the device that last said who it is.

bool IsDeviceIdentified(); // has told a valid serial number and that of its fiscal memory

int FindCurrentN18FiscalDeviceID(); // -1 when it is not registered

// Registers a new one. With a new fiscal memory, a device goes on with the count of its serial number.
int GetCurrentN18FiscalDeviceID();

// The next number of the device's count, from 1 to 9999999 and round again; drawn for good.
int DrawN18SaleNo(int DeviceID);

// A restored backup would give the numbers out again that were drawn since it was made. The counts are read
// before, and raised to what they were as soon as the restored database is open.
struct TN18SaleCount {
    QString Serial, Memory;
    int NextNo;
};
QList<TN18SaleCount> ReadN18SaleCounts();
void RaiseN18SaleCounts(const QList<TN18SaleCount>& Counts);

// Puts the operators under which the logged-in user works on the device into FDComSettings: the user's own
// where he has any, else those of the device.
void ApplyN18OperatorSettings(int DeviceID);
