#include "Platform/settings/Registry.h"

#include "Platform/forms/Guard.h"
#include "Platform/values/Errors.h"

bool TRegIniFile::OpenKey(const QString& Key, bool CanCreate)
{
    return Open(Key, CanCreate ? TRegistry::TAccess::Create : TRegistry::TAccess::Write);
}

bool TRegIniFile::OpenKeyReadOnly(const QString& Key)
{
    return Open(Key, TRegistry::TAccess::Read);
}

bool TRegIniFile::Open(const QString& Key, TRegistry::TAccess Access)
{
    const QString Path = Key.startsWith('\\') ? Key.mid(1) : Key;
    if (!FRegistry.CanOpen(Path, Access))
        return false;
    FKey = Path;
    return true;
}

QString TRegIniFile::Path(const QString& Section) const
{
    if (FKey.isEmpty() || Section.isEmpty())
        return FKey + Section;
    return FKey + '\\' + Section;
}

QVariant TRegIniFile::Find(const QString& Section, const QString& Name) const
{
    return FRegistry.Value(Path(Section), Name);
}

void TRegIniFile::Apply(const TChanges& Changes)
{
    FRegistry.Together([&] {
        for (const auto& [Place, Value] : Changes)
            FRegistry.SetValue(Path(Place.Section), Place.Name, Value);
    });
}

void Remember(const std::function<void()>& Store)
{
    Guarded([&] {
        try {
            Store();
        } catch (const EError&) {
            static QDate ToldOn;
            const QDate Today = QDate::currentDate();
            if (std::exchange(ToldOn, Today) != Today)
                throw;
        }
    });
}
