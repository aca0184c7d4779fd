#pragma once

#include <QDateTime>

#include <array>

// Numbers as the typed stream keeps them and the program otherwise doesn't.

// The 80-bit floating format: 64 bits of significand with its leading one, 15 of exponent, the sign; lowest
// byte first. A double fits exactly; on the way back the nearest double is taken.
using TExtended = std::array<uchar, 10>;
TExtended ToExtended(double Value);
double FromExtended(const TExtended& Bytes);

// Days since 30 December 1899, the time of day as fraction. Day 0 at midnight stands for no date.
// FromDayNumber answers false for a number beyond the years 1 to 9999.
double ToDayNumber(QDate Date, QTime Time);
bool FromDayNumber(double Number, QDate& Date, QTime& Time);
