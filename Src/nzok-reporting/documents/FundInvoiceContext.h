#pragma once

#include <QObject>

// A stored row of RZOK_INVOICE, for the layout that prints it.
struct TFundInvoiceContext : QObject {
    explicit TFundInvoiceContext(int ID) : ID(ID) {}
    const int ID;
};
