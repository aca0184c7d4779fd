#pragma once

#include "Src/fiscal/receipts/Receipt.h"

// A receipt as a script, the same for every N-18 device.
// Each line is a command behind a prefix of 16 characters:
//
//     P,1,______,_,__;АСПИРИН 500 МГ          ;;;;;       prints a text
//     S,1,______,_,__;СУМА:;9.00;1.000;1;1;2;0;0;         registers a sale: price, quantity, tax group from 1
//     T,1,______,_,__;3;     10.00;;;;                    pays by a payment index; bare, the rest in cash
//
// An empty line feeds the paper. The files of the Datecs and Daisy registers hold the same records.
QStringList BuildReceiptScript(const TReceipt& Receipt);

inline QString ScriptPrefix(char Command)
{
    return Command + QString(",1,______,_,__;");
}

// The whole amount is registered as one unit.
QString ScriptSale(const QString& Text, Currency Amount, int TicketGroup, int TaxGroup,
                   QChar DecimalSign = '.');
QString ScriptPayment(int PaymentIndex, const QString& Amount);

// The number of a payment by card, before the payment mapping is asked.
int DefaultCardPaymentNumber();
