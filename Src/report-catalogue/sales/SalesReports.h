#pragma once

// What was sold and earned, and what customers still owe. Each file registers its own.
void RegisterDayLists();
void RegisterRealisation();
void RegisterSaleDocumentLists();
void RegisterCustomerDebts();
void RegisterDoctorTurnover();
void RegisterRecapitulation();

inline void RegisterSalesReports()
{
    RegisterDayLists();
    RegisterRealisation();
    RegisterSaleDocumentLists();
    RegisterCustomerDebts();
    RegisterDoctorTurnover();
    RegisterRecapitulation();
}
