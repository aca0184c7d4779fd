#pragma once

#include "Src/shared-ui/choosing/DocumentLookup.h"

// A lookup that only its key column matters of: opens on ID, and changes it when a record was chosen.
bool SelectIDFromLookup(int& ID, TDocumentLookup Lookup);
