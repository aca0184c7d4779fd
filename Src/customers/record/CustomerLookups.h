#pragma once

#include "Src/shared-ui/choosing/DocumentLookup.h"

TDocumentLookup ClientLookup(bool ExcludeDefault); // the list that SelectClient shows

// Lets the user choose among customers with the same name (UPPER(C.NAME)) or personal number (P.EGN).
bool SelectNamesake(int& ID, const QString& Column, const QString& Value);
