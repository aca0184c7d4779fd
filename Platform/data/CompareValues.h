#pragma once

#include <QVariant>

// How data sets order and find values: null before everything, numbers of any type by size, texts as the
// locale sorts them.
int CompareValues(const QVariant& A, const QVariant& B, bool CaseInsensitive = false);

// Does a row's value match what is looked for? Options are those of TDataSet::ELocate; a partial key matches
// the start of a text.
bool SameValue(const QVariant& Value, const QVariant& Key, int Options);
