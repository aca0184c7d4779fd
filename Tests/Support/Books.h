#pragma once

#include <QStringList>

class TDatabase;

// Checks the committed data of a pharmacy: lots against their movements, totals against lots, documents
// without lines, numbers that were given twice. Answers a line for each fault.
QStringList FaultsInBooks(TDatabase& Database);
