#pragma once

#include "Src/shared-ui/DocumentLookup.h"

TDocumentLookup ClientLookup(bool ExcludeDefault); // the list that SelectClient shows
