#pragma once

// What customers and the fund get on paper. Each file of this room registers its own.
void RegisterSaleInvoices();
void RegisterCreditNotePrintout();
void RegisterFundCreditNotes();
void RegisterFundInvoices();

inline void RegisterInvoices()
{
    RegisterSaleInvoices();
    RegisterCreditNotePrintout();
    RegisterFundCreditNotes();
    RegisterFundInvoices();
}
