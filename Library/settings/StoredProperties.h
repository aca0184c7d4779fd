#pragma once

#include "Platform/settings/Settings.h"
#include "Platform/values/Errors.h"

#include <QVariantMap>

class ESettingsError : public EError {
public:
    using EError::EError;
};

// An object with settings inside another one: PUBLISHED_OBJECT(TAppAdvancedOptions, AdvancedOptions)
#define PUBLISHED_OBJECT(Type, Name)                                                                         \
private:                                                                                                     \
    Type* const F##Name = new Type(this);                                                                    \
                                                                                                             \
public:                                                                                                      \
    Q_PROPERTY(Type* Name READ Name CONSTANT)                                                                \
    Type* Name() const                                                                                       \
    {                                                                                                        \
        return F##Name;                                                                                      \
    }

// The values of all stored properties, those of nested objects as maps of their own. Taken from an object as
// it was made, they are the defaults of its class.
QVariantMap PropertyValues(const QObject& Object);
void SetPropertyValues(QObject& Object, const QVariantMap& Values);

template <typename T>
const QVariantMap& DefaultsOf()
{
    static const QVariantMap Defaults = PropertyValues(T());
    return Defaults;
}

// In the registry a nested object is a subkey and empty texts are left out; in an INI file it is a section of
// its own beside the others, which whoever reads the file reads by itself.
enum class TStoreKind { Registry, Ini };

// Numbers, truth values and dates are stored when they differ from the default. An object with a property
// that can't be stored is refused, and the store remains as it was.
void WriteProperties(TSettings& Store, TStoreKind Kind, const QString& Section, const QObject& Object,
                     const QVariantMap& Defaults);

// What isn't stored stays as it is in the object, and so does a property whose stored value makes no sense:
// the user hears of those once.
void ReadProperties(const TSettings& Store, TStoreKind Kind, const QString& Section, QObject& Object);

// Tells the user of settings that took their first value
// again, because the stored one made no sense; of each once.
void TellOfMisfits(const QStringList& Names);

// The object that a property of this name holds, null when
// there is no such property. One of another kind is an error.
QObject* FindNested(const QObject& Object, const QString& Name);

// A store that takes whole objects. Defaults are those of a newly made object, unless the caller has others.
template <typename TStore, TStoreKind Kind>
class TObjectStore : public TStore {
public:
    using TStore::TStore;

    void ReadObject(const QString& Section, QObject& Obj) const { ReadProperties(*this, Kind, Section, Obj); }
    template <typename T>
    void WriteObject(const QString& Section, const T& Obj)
    {
        WriteObject(Section, Obj, DefaultsOf<T>());
    }
    void WriteObject(const QString& Section, const QObject& Obj, const QVariantMap& Defaults)
    {
        WriteProperties(*this, Kind, Section, Obj, Defaults);
    }
};
