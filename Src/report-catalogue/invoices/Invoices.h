#pragma once

// What customers get on paper. Each file of this room registers its own.
void RegisterSaleInvoices();
void RegisterCreditNotePrintout();

inline void RegisterInvoices()
{
    RegisterSaleInvoices();
    RegisterCreditNotePrintout();
}
