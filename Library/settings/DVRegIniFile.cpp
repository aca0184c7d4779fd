#include "Library/settings/DVRegIniFile.h"

#include <QtEndian>

#include <bit>

namespace {

void MustOpen(bool Opened, const QString& Key)
{
    if (!Opened)
        throw ESettingsError("Can not open Registry Key \"" + Key + '"');
}

} // namespace

TDVRegIniFile::TDVRegIniFile(const QString& Key, TRegistryRoot RootKey, bool ReadOnly) : TObjectStore(RootKey)
{
    if (Key.isEmpty())
        return;
    if (ReadOnly)
        OpenKeyReadOnlyOrFail(Key);
    else
        OpenKeyOrFail(Key, true);
}

void TDVRegIniFile::OpenKeyOrFail(const QString& Key, bool CanCreate)
{
    MustOpen(OpenKey(Key, CanCreate), Key);
}

void TDVRegIniFile::OpenKeyReadOnlyOrFail(const QString& Key)
{
    MustOpen(OpenKeyReadOnly(Key), Key);
}

void TDVRegIniFile::WriteInteger(const QString& Section, const QString& Name, int Value)
{
    SetValue(Section, Name, Value);
}

void TDVRegIniFile::WriteFloat(const QString& Section, const QString& Name, double Value)
{
    QByteArray Bytes(sizeof Value, '\0');
    qToLittleEndian(std::bit_cast<quint64>(Value), Bytes.data());
    SetValue(Section, Name, Bytes);
}
