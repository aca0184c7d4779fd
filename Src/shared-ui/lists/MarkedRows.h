#pragma once

#include "Platform/data/MemTable.h"

// In a list with marks (IS_MARKED) all marked rows count, also those that a filter hides. Before something
// happens to them the user learns how many there are, and the names of those that he doesn't see.
QString TellOfMarked(TMemTable& Rows, const QString& NameField);
