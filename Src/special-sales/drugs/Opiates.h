#pragma once

#include <QString>

// Finding the medicine that a special form names.

// The rows of N_DRUG_TYPE.
inline constexpr int GreenForm = 1, YellowForm = 2;

inline constexpr char NoStockMessage[] = "Няма налични количества от тази стока!";

// By its number, a barcode, the code of a pack, or words of its name, among which the user chooses. Raises
// why it can't be sold on a form of that colour; -1 when the user gave up.
int FindOpiateByCode(const QString& Text, int DrugTypeID);

// From the list of what is in stock for that colour. -1 when the user gave up.
int SelectOpiate(int CurrentID, int DrugTypeID);

void RefuseForForm(int ArticleID, int DrugTypeID); // raises why it can't be sold on it now
