#pragma once

// What is in stock, how it came to be so, and what of it needs attention. Each file registers its own.
void RegisterTurnoverReports();
void RegisterAvailabilityReports();
void RegisterStockWarnings();
void RegisterStockLists();

inline void RegisterStockReports()
{
    RegisterTurnoverReports();
    RegisterAvailabilityReports();
    RegisterStockWarnings();
    RegisterStockLists();
}
