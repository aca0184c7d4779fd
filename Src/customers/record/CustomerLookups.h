#pragma once

#include "Src/shared-ui/choosing/DocumentLookup.h"

TDocumentLookup ClientLookup(bool ExcludeDefault); // the list that SelectClient shows
