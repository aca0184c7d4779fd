#pragma once

#include <QDate>

// The lists of the fund, by the part of NHIF_LIST in which each is kept.
enum class EPastList { Medicines, Links, Ages, Diseases, Suppliers };

// Before a list for the half-month that begins on that day is written, what it replaces is kept for the
// half-month in which the pharmacy works, and for the one before, from which prescriptions may still be
// entered. In a unit of work.
void KeepPresentList(EPastList List, QDate Next);
