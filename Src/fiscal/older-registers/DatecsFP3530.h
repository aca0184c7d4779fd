#pragma once

#include "Src/fiscal/receipts/ReceiptTexts.h"

#include <memory>

// The calls of the server through which Datecs drives its FP3530 printer. False means refused, and LastError
// then says why; a call that doesn't reach the server raises.
class IFP3530Server {
public:
    virtual ~IFP3530Server() = default;

    virtual void OpenPort(int Port, int Speed) = 0;
    virtual QString LastError() = 0;
    virtual bool PrepareReceipt() = 0;
    virtual bool OpenReceipt(int Operator, const QString& Password, int Till, bool IsInvoice) = 0;
    virtual bool PrintText(const QString& Text) = 0;
    virtual bool Sale(QChar TaxGroup, Currency Price) = 0; // of one unit, without texts or discount
    virtual void AfterSale(const QString& Price) = 0;
    virtual bool Total(QChar PaymentMode, Currency Amount) = 0;
    virtual bool CloseReceipt() = 0;
};

// Gives the server; empty, or giving null, on a system without that server.
inline std::function<std::unique_ptr<IFP3530Server>()> ConnectFP3530Server;

// The first refusal ends the receipt and is raised; it is not paid or closed with a line missing.
void PrintOnFP3530(const TReceipt& Receipt);

QStringList DatecsCustomerBlock(const TReceiptTexts& Texts);
