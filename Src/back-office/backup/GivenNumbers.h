#pragma once

#include <QVariant>

#include <optional>

class TTransaction;

// Numbers that others know: on receipts and invoices, at the health fund, the drug agency and other programs.
// A backup doesn't know the numbers that were given out since it was made, and would give them out again.
struct TGivenNumbers {
    QList<QVariantList> Devices; // serial number, fiscal memory, next sale ... of each
    QVariantList Company;        // next invoice, last document to the fund ...
    QVariantList Pharmacy;       // the pharmacy to which Company belongs
};

// Answers nothing for a pharmacy that has sold nothing: it is a new one, onto which another one moves.
std::optional<TGivenNumbers> ReadGivenNumbers(TTransaction& Old);

// Lets the restored database go on behind the given numbers. When it is another pharmacy's, that concerns
// only the cash registers. Where the old database could tell no numbers, the registers and the user are asked
// for them as soon as they are needed.
void GoOnBehind(const std::optional<TGivenNumbers>& Given, TTransaction& Restored);
