#pragma once

#include <QObject>

// A stored row of RZOK_INVOICE, to be printed:
//
//     TFundInvoiceContext Invoice(ID);
//     PreviewReport(FundInvoiceReport(PeriodStart), &Invoice);
struct TFundInvoiceContext : QObject {
    explicit TFundInvoiceContext(int ID) : ID(ID) {}
    const int ID;
};
