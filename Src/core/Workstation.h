#pragma once

#include <QString>

// The settings of this workstation that the core itself reads and writes.
struct TWorkstation {
    QString LastLoginName;   // offered first at the next login
    QString CashRegisterSN1; // the workstation's mark in the login statistics
    bool ClearTotalSaleValueOnClientChange = false;
};

extern TWorkstation Workstation;
