#pragma once

#include "Src/shared-ui/choosing/DocumentLookup.h"

// Runs a lookup of which only the key column is needed. It
// opens on ID, and changes that when a record was chosen.
bool SelectIDFromLookup(int& ID, TDocumentLookup Lookup);
