#pragma once

#include "Src/nzok-lists/files/ListKinds.h"

// Takes a list of the fund over from its file, whole or not at all, with the history of its half-month. What
// the user should know comes back in lines, among them medicines that could not be taken over. Raises for a
// file that is no such list, is faulty or cut off, or is older than the last one. A file of the same date, or
// one without its closing line, is taken after a question.
QStringList ApplyFundList(TNZOKUpdateType Type, const QString& FileName);

inline constexpr char OfferBackup[] =
    "Препоръчително е да направите архив на базата данни преди актуализация.\r\n\r\n"
    "Желаете ли да архивирате данните сега?";

// The same after the user has chosen the file, and perhaps made a backup; he is told how it went.
void ApplyFundListByHand(TNZOKUpdateType Type);

// Replace what the maker's server keeps beside the fund's lists. They raise.
void ApplySulfanylUreaCodes(const QString& FileName);
void ApplyFundNotes(const QString& FileName);
