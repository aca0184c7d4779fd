#include "Library/DVObjectDataSet/ObjectColumn.h"

#include "Platform/values/Errors.h"

namespace {

// Straight from the class's own reader, which spares making a variant for each of many rows.
template <typename T>
TValue Read(const QObject& Object, const TPropertyReader& Reader)
{
    T Value{};
    void* Places[] = {&Value};
    const_cast<QObject&>(Object).qt_metacall(QMetaObject::ReadProperty, Reader.Index, Places);
    return TValue(Value);
}

TValue ReadEnum(const QObject& Object, const TPropertyReader& Reader)
{
    return Reader.Property.read(&Object).toInt();
}

TValue ReadVariant(const QObject& Object, const TPropertyReader& Reader)
{
    return ToValue(Reader.Property.read(&Object));
}

auto ReadAs(const QMetaProperty& Property)
{
    switch (Property.metaType().id()) {
    case QMetaType::QString:
        return &Read<QString>;
    case QMetaType::Int:
        return &Read<int>;
    case QMetaType::Bool:
        return &Read<bool>;
    case QMetaType::Double:
        return &Read<double>;
    case QMetaType::QDate:
        return &Read<QDate>;
    case QMetaType::QDateTime:
        return &Read<QDateTime>;
    default:
        break;
    }
    if (Property.metaType() == QMetaType::fromType<Currency>())
        return &Read<Currency>;
    return Property.isEnumType() ? &ReadEnum : &ReadVariant;
}

} // namespace

QMetaProperty FindProperty(const QMetaObject& Class, const char* Name)
{
    const QMetaProperty Found = Class.property(Class.indexOfProperty(Name));
    Check(Found.isValid(), QString("%1 has no property %2").arg(Class.className(), Name));
    return Found;
}

TPropertyReader::TPropertyReader(const QMetaProperty& Property)
    : Property(Property), Index(Property.propertyIndex()), FRead(ReadAs(Property))
{}
