#pragma once

#include "Platform/values/Currency.h"

#include <optional>

// Points that a card has given, or may have given, for a discount of a sale that isn't stored yet. A note of
// them lies in the workstation's backup folder from before the service is asked until that sale is stored: an
// answer may get lost, the program may be stopped, and the customer shall neither pay twice nor for nothing.
struct TSpentPoints {
    QString Card;
    double Before; // on the card
    double Given;
    Currency Sum;
    qint64 EntryKey;  // of the sale
    int EventID = -1; // -1: the service hasn't answered
};

void NoteSpentPoints(const TSpentPoints& Spent); // in place of the card's earlier ones
void ForgetSpentPoints(const QString& Card);

// Those that no sale has yet; OnCard are the card's points now. An unanswered request counts as carried out
// when just so many have gone.
std::optional<TSpentPoints> FindSpentPoints(const QString& Card, double OnCard);
