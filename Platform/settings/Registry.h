#pragma once

#include "Platform/settings/Settings.h"

// Where settings of this computer are kept by path ("Software\Dravik\Tavorin\Options"):
// what everybody shares and what belongs to the user. On Windows these are two roots of
// the registry, elsewhere two files in the configuration folders. The environment
// variable TAVORIN_SETTINGS names another folder for both files, or another key.
enum class TRegistryRoot { Machine, User };

// A whole root. Its sections are paths of keys.
class TRegistry : public TSettings {
public:
    enum class TAccess { Read, Write, Create };

    static TRegistry& Of(TRegistryRoot Root);

    virtual bool CanOpen(const QString& Key, TAccess Access) = 0;
};

// One key, with its subkeys as sections.
class TRegIniFile : public TSettings {
public:
    explicit TRegIniFile(TRegistryRoot Root) : FRegistry(TRegistry::Of(Root)) {}

    // False when the key isn't there or the user has no right to it; the key opened before stays open then.
    bool OpenKey(const QString& Key, bool CanCreate);
    bool OpenKeyReadOnly(const QString& Key);

    QStringList Sections(const QString& Inside = {}) const override
    {
        return FRegistry.Sections(Path(Inside));
    }
    QStringList GetValueNames(const QString& Section) const override
    {
        return FRegistry.GetValueNames(Path(Section));
    }

protected:
    QVariant Find(const QString& Section, const QString& Name) const override;
    void Apply(const TChanges& Changes) override;

private:
    bool Open(const QString& Key, TRegistry::TAccess Access);
    QString Path(const QString& Section) const;

    TRegistry& FRegistry;
    QString FKey;
};

// Stores what is only remembered for the next time, such as a window's size and the last answers. No work
// stops because that fails; the user is told once a day.
void Remember(const std::function<void()>& Store);
