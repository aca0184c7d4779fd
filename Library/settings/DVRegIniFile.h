#pragma once

#include "Library/settings/StoredProperties.h"
#include "Platform/settings/Registry.h"

// A registry key that keeps numbers as numbers, and whole objects by their published properties:
//
//     TDVRegIniFile R("Software\\Dravik\\Tavorin\\Messages", TRegistryRoot::User);
//     R.ReadObject("", Options);
//     R.WriteObject("", Options);
class TDVRegIniFile : public TObjectStore<TRegIniFile, TStoreKind::Registry> {
public:
    // Without a key, the caller opens one afterwards.
    explicit TDVRegIniFile(const QString& Key = {}, TRegistryRoot RootKey = TRegistryRoot::User,
                           bool ReadOnly = false);

    void OpenKeyOrFail(const QString& Key, bool CanCreate);
    void OpenKeyReadOnlyOrFail(const QString& Key);

    void WriteInteger(const QString& Section, const QString& Name, int Value) override;
    void WriteFloat(const QString& Section, const QString& Name, double Value) override;
};
