#pragma once

#include <QVariant>

#include <optional>

class TTransaction;

// Numbers that others know: on receipts and invoices, at the health fund, the drug agency and other programs.
// A backup doesn't know those that were given out since it was made, and would give them out again.
struct TGivenNumbers {
    QList<QVariantList> Devices; // of each its serial number, fiscal memory, next sale ...
    QVariantList Company;        // next invoice, last document to the fund ...
    QVariantList Pharmacy;       // whose the latter are
};

// None of a pharmacy that has sold nothing: it is a new one, onto which another one moves.
std::optional<TGivenNumbers> ReadGivenNumbers(TTransaction& Old);

// The restored database goes on behind them; of another pharmacy's only behind those of the cash registers.
// Where the old one could tell none, the registers and the user are asked for theirs as soon as they are
// needed.
void GoOnBehind(const std::optional<TGivenNumbers>& Given, TTransaction& Restored);
