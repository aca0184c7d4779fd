#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>

#include <optional>

// Points that a card has given, or may have given, for a discount. They are noted for all workstations before
// the service is asked: an answer may get lost, a program may be stopped, and the customer shall neither pay
// twice nor for nothing. The discount belongs to one sale, which may pass it on as long as it isn't stored.
struct TSpentPoints {
    qint64 EntryKey; // of the sale that has the discount
    QString Card;
    double Before; // the card's points until then
    double Given;
    Currency Sum;
    int EventID = -1;       // -1: the service hasn't answered
    QDateTime SpentOn = {}; // when the points were noted
};

void NoteSpentPoints(const TSpentPoints& Spent);
bool ConfirmSpentPoints(const TSpentPoints& Spent); // notes EventID; false if another sale has the points
void ForgetSpentPoints(qint64 EntryKey);

// The latest discount of the card that this sale may take: its own, or one that no stored sale has got. What
// the service has confirmed stays with its sale while that is open at another workstation.
std::optional<TSpentPoints> FindSpentPoints(const QString& Card, qint64 EntryKey);

void PassSpentPoints(qint64 From, qint64 To); // to another sale; raises when a third one was quicker
bool HasSpentPoints(qint64 EntryKey);
