#pragma once

#include <QDate>

// The parts of the fund's lists, each of which is kept by itself.
enum class EPastList { Medicines, Links, Ages, Diseases, Suppliers };

// Keeps the present list before one is written that holds from the half-month beginning on Next. It is kept
// for the half-month in which the pharmacy works, and for the one before, for which prescriptions may still
// be entered. Call it inside a unit of work.
void KeepPresentList(EPastList List, QDate Next);
