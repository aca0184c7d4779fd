#include "Library/DVObjectDataSet/ObjectColumn.h"

#include "Platform/values/Errors.h"

namespace {

// Straight from the class's own reader, which spares making a variant for each of many rows.
template <typename T>
TValue Read(const QObject& Object, const QMetaProperty& Property)
{
    T Value{};
    void* Places[] = {&Value};
    QMetaObject::metacall(const_cast<QObject*>(&Object), QMetaObject::ReadProperty, Property.propertyIndex(),
                          Places);
    return TValue(Value);
}

} // namespace

QMetaProperty FindProperty(const QMetaObject& Class, const char* Name)
{
    const QMetaProperty Found = Class.property(Class.indexOfProperty(Name));
    Check(Found.isValid(), QString("%1 has no property %2").arg(Class.className(), Name));
    return Found;
}

std::function<TValue(const QObject&)> PropertyReader(const QMetaProperty& Property)
{
    const auto Typed = [&](auto* Reader) {
        return [Property, Reader](const QObject& Object) { return Reader(Object, Property); };
    };
    switch (KindOf(Property.metaType())) {
    case EPropKind::String:
        return Typed(&Read<QString>);
    case EPropKind::Boolean:
        return Typed(&Read<bool>);
    case EPropKind::Float:
        return Typed(&Read<double>);
    case EPropKind::Currency:
        return Typed(&Read<Currency>);
    case EPropKind::Date:
        return Typed(&Read<QDate>);
    case EPropKind::DateTime:
        return Typed(&Read<QDateTime>);
    default:
        break;
    }
    if (Property.metaType().id() == QMetaType::Int)
        return Typed(&Read<int>);
    if (Property.isEnumType())
        return [Property](const QObject& Object) { return TValue(Property.read(&Object).toInt()); };
    return [Property](const QObject& Object) { return ToValue(Property.read(&Object)); };
}
