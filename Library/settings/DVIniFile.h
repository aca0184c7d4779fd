#pragma once

#include "Library/settings/StoredProperties.h"
#include "Platform/settings/IniFile.h"

// An INI file that keeps whole objects by their published properties, nested objects in sections of their own
// names. ReadObject reads one section; whoever reads a file goes through its sections.
class TDVIniFile : public TObjectStore<TIniFile, TStoreKind::Ini> {
public:
    using TObjectStore::TObjectStore;
};
