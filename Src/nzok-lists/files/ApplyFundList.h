#pragma once

#include "Src/nzok-lists/files/ListKinds.h"

// Takes a list of the fund over from its file, whole or not at all, with the history of its half-month.
// Answers lines that the user should read, such as medicines that could not be taken over. Raises for a file
// that is no such list, is faulty or cut off, or is older than the last one. A file of the same date, or one
// without its closing line, is taken after a question.
QStringList ApplyFundList(TNZOKUpdateType Type, const QString& FileName);

inline constexpr char OfferBackup[] =
    "Препоръчително е да направите архив на базата данни преди актуализация.\r\n\r\n"
    "Желаете ли да архивирате данните сега?";

// Lets the user choose the file, offers a backup, and tells how it went.
void ApplyFundListByHand(TNZOKUpdateType Type);

// These replace lists that the maker's server keeps beside the fund's. They raise when they fail.
void ApplySulfanylUreaCodes(const QString& FileName);
void ApplyFundNotes(const QString& FileName);
