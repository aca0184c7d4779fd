#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>

#include <optional>

// Points that a card has given, or may have given, for a discount. They are noted for all workstations before
// the service is asked: an answer may get lost, a program may be stopped, and the customer shall neither pay
// twice nor for nothing. The discount belongs to one sale, which may pass it on as long as it isn't stored.
struct TSpentPoints {
    qint64 EntryKey; // of that sale
    QString Card;
    double Before; // on the card
    double Given;
    Currency Sum;
    int EventID = -1;       // -1: the service hasn't answered
    QDateTime SpentOn = {}; // as it was noted
};

void NoteSpentPoints(const TSpentPoints& Spent);
bool ConfirmSpentPoints(const TSpentPoints& Spent); // notes their event; false when another sale has them
void ForgetSpentPoints(qint64 EntryKey);

// The latest that this sale may have: its own, or one that no stored sale has got. A discount whose sale is
// open at another workstation is not among them.
std::optional<TSpentPoints> FindSpentPoints(const QString& Card, qint64 EntryKey);

void PassSpentPoints(qint64 From, qint64 To); // to another sale; raises when somebody was quicker
bool HasSpentPoints(qint64 EntryKey);
