#include "Library/settings/StoredProperties.h"

#include "Library/settings/StoredKinds.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/Published.h"

#include <QSet>

namespace {

// The properties of the base class come first, those of each class in the order of their declarations.
std::vector<QMetaProperty> PropertiesOf(const QObject& Object)
{
    std::vector<QMetaProperty> Properties;
    const QMetaObject* Class = Object.metaObject();
    for (int At = QObject::staticMetaObject.propertyCount(); At < Class->propertyCount(); ++At)
        if (Class->property(At).isStored())
            Properties.push_back(Class->property(At));
    return Properties;
}

QMetaProperty PropertyNamed(const std::vector<QMetaProperty>& Properties, const QString& Name)
{
    for (const QMetaProperty& Property : Properties)
        if (Name.compare(QLatin1String(Property.name()), Qt::CaseInsensitive) == 0)
            return Property;
    return {};
}

// The names of an object and its owners, outermost first:
// "Main.edName"; a nameless one is its class in parentheses.
QString PathOf(const QObject& Object)
{
    const QString Name = Object.objectName().isEmpty() ? QString("(%1)").arg(Object.metaObject()->className())
                                                       : Object.objectName();
    return Object.parent() ? PathOf(*Object.parent()) + '.' + Name : Name;
}

ESettingsError NotSupported(const char* Work, const QObject& Object, const QMetaProperty& Property)
{
    return ESettingsError(QString("%1 of properties of type \"%2\" is not supported yet (Property \"%3.%4\")")
                              .arg(Work, Property.typeName(), PathOf(Object), Property.name()));
}

TPublishedObject* Nested(const QObject& Object, const QMetaProperty& Property)
{
    const bool IsObject = KindOf(Property) == TPropertyKind::Object;
    return IsObject ? qobject_cast<TPublishedObject*>(Property.read(&Object).value<QObject*>()) : nullptr;
}

QString Inside(const QString& Section, const QString& Name)
{
    return Section.isEmpty() ? Name : Section + '\\' + Name;
}

void WriteProperty(TSettings& Store, bool IsRegistry, const QString& Section, const QObject& Object,
                   const QMetaProperty& Property, const QVariant& Default)
{
    const QVariant Value = Property.read(&Object);
    switch (KindOf(Property)) {
    case TPropertyKind::Ordinal:
        if (Value != Default)
            return Store.WriteInteger(Section, Property.name(), Value.toInt());
        break;
    case TPropertyKind::Float:
        if (Value != Default)
            return Store.WriteFloat(Section, Property.name(), PropertyToFloat(Value));
        break;
    case TPropertyKind::Text:
    case TPropertyKind::Set:
    case TPropertyKind::Secret:
        if (const QString Text = PropertyToText(Property, Value);
            !IsRegistry || !Text.isEmpty() || Value != Default)
            return Store.WriteString(Section, Property.name(), Text);
        break;
    case TPropertyKind::Object:
    case TPropertyKind::Other:
        throw NotSupported("Storing", Object, Property);
    }
    Store.Delete(Section, Property.name());
}

} // namespace

QVariantMap PropertyValues(const QObject& Object)
{
    QVariantMap Values;
    for (const QMetaProperty& Property : PropertiesOf(Object))
        if (const QObject* Inner = Nested(Object, Property))
            Values[Property.name()] = PropertyValues(*Inner);
        else
            Values[Property.name()] = Property.read(&Object);
    return Values;
}

void SetPropertyValues(QObject& Object, const QVariantMap& Values)
{
    for (const QMetaProperty& Property : PropertiesOf(Object))
        if (QObject* Inner = Nested(Object, Property))
            SetPropertyValues(*Inner, Values[Property.name()].toMap());
        else
            Property.write(&Object, Values[Property.name()]);
}

QObject* FindNested(const QObject& Object, const QString& Name)
{
    const QMetaProperty Property = PropertyNamed(PropertiesOf(Object), Name);
    QObject* Inner = Nested(Object, Property);
    if (Property.isValid() && !Inner)
        throw NotSupported("Reading", Object, Property);
    return Inner;
}

void WriteProperties(TSettings& Store, TStoreKind Kind, const QString& Section, const QObject& Object,
                     const QVariantMap& Defaults)
{
    const bool IsRegistry = Kind == TStoreKind::Registry;
    Store.Together([&] {
        QStringList Names;
        for (const QMetaProperty& Property : PropertiesOf(Object)) {
            const QString Name = Property.name();
            const QObject* Inner = Nested(Object, Property);
            Names += Name;
            if (Inner)
                WriteProperties(Store, Kind, IsRegistry ? Inside(Section, Name) : Name, *Inner,
                                Defaults[Name].toMap());
            else
                WriteProperty(Store, IsRegistry, Section, Object, Property, Defaults[Name]);
        }
        if (IsRegistry)
            for (const QString& Name : Store.GetValueNames(Section))
                if (!Names.contains(Name, Qt::CaseInsensitive))
                    Store.Delete(Section, Name);
    });
}

void TellOfMisfits(const QStringList& Names)
{
    static QSet<QString> Told;
    QStringList New;
    for (const QString& Name : Names)
        if (!Told.contains(Name))
            New += Name;
    Told.unite({New.begin(), New.end()});
    if (!New.isEmpty())
        ShowFailure(ESettingsError(
            "Тези настройки бяха записани с непозволена стойност и имат отново първоначалната си: " +
            New.join(", ") + ". Проверете ги в прозореца с настройките: търсенето ги намира по тези имена."));
}

void ReadProperties(const TSettings& Store, TStoreKind Kind, const QString& Section, QObject& Object)
{
    const std::vector<QMetaProperty> Properties = PropertiesOf(Object);
    QStringList Misfits;
    for (const QString& Name : Store.GetValueNames(Section))
        Guarded([&] {
            const QVariant Stored = Store.Value(Section, Name);
            const QMetaProperty Property = PropertyNamed(Properties, Name);
            if (!Property.isValid())
                return;
            if (const TPropertyKind Is = KindOf(Property);
                Is == TPropertyKind::Object || Is == TPropertyKind::Other)
                throw NotSupported("Reading", Object, Property);
            const QVariant Value = StoredToProperty(Property, Stored);
            if (!Value.isValid())
                Misfits += Property.name();
            else
                Property.write(&Object, Value);
        });
    TellOfMisfits(Misfits);
    if (Kind != TStoreKind::Registry)
        return;
    for (const QString& Name : Store.Sections(Section))
        if (QObject* Inner = FindNested(Object, Name))
            Guarded([&] { ReadProperties(Store, Kind, Inside(Section, Name), *Inner); });
}
