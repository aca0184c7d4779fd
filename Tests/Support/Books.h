#pragma once

#include <QStringList>

class TDatabase;

// What is wrong with the committed books of a pharmacy, a line for each finding: lots against their
// movements, totals against lots, documents without lines, numbers given twice.
QStringList FaultsInBooks(TDatabase& Database);
