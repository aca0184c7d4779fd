#pragma once

// What was bought, at what terms, and what suppliers are still owed. Each file registers its own.
void RegisterSupplierDebts();
void RegisterPurchaseLedgers();
void RegisterDeliveryStatistics();

inline void RegisterPurchaseReports()
{
    RegisterSupplierDebts();
    RegisterPurchaseLedgers();
    RegisterDeliveryStatistics();
}
