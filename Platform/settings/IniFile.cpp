#include "Platform/settings/IniFile.h"

const TIniText& TIniFile::Text() const
{
    if (FFile.Renew())
        FText = TIniText(FFile.Content());
    return FText;
}

QVariant TIniFile::Find(const QString& Section, const QString& Name) const
{
    const std::optional<QString> Stored = Text().Find(Section, Name);
    return Stored ? QVariant(*Stored) : QVariant();
}

QStringList TIniFile::Sections(const QString& Inside) const
{
    return Inside.isEmpty() ? Text().Sections() : QStringList();
}

void TIniFile::Apply(const TChanges& Changes)
{
    TIniText Changed;
    FFile.Change([&](const QByteArray& Content) {
        Changed = TIniText(Content);
        for (const auto& [Place, Value] : Changes)
            if (Value.isValid())
                Changed.Set(Place.Section, Place.Name, Value.toString());
            else
                Changed.Delete(Place.Section, Place.Name);
        return Changed.ToBytes();
    });
    FText = Changed;
}
