#pragma once

#include "Src/nomenclatures/articles/ArticleKinds.h"

#include <QString>

// Finding the medicine that is prescribed on a special form.

inline constexpr char NoStockMessage[] = "Няма налични количества от тази стока!";

// Finds a medicine by its number, a barcode, the code of a pack, or words of its name, among which the user
// chooses. Raises the reason when it can't be sold on a form of that colour. -1 when the user gave up.
int FindOpiateByCode(const QString& Text, int DrugTypeID);

// Lets the user choose from the stock for forms of that colour. -1 when he gave up.
int SelectOpiate(int CurrentID, int DrugTypeID);

void RefuseForForm(int ArticleID, int DrugTypeID); // raises why it can't be sold on such a form
