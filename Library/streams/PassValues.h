#pragma once

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"

// PassAll writes values or reads them, as the stream does; so the order of a record stands in one place.
//
//     void PassLine(auto& Stream, auto& Line)
//     {
//         PassAll(Stream, Line.ID, Line.Name, TNullable{Line.ExpiryDate}, PASSED(Line, Remark));
//     }

template <typename TStream>
constexpr bool IsReading = std::is_base_of_v<TDVReader, std::remove_reference_t<TStream>>;

// A text or a date that the record keeps as a variant: null when there is none.
template <typename T>
struct TNullable {
    T& Value;
};
template <typename T>
TNullable(T&) -> TNullable<T>;

// An amount that the record keeps as a floating point number.
template <typename T>
struct TAsFloat {
    T& Value;
};
template <typename T>
TAsFloat(T&) -> TAsFloat<T>;

// A value of an object that is read through Set(Object, Value).
template <typename TObject, typename T, typename TSet>
struct TThroughSetter {
    TObject& Object;
    T Value;
    TSet Set;
};
template <typename TObject, typename T, typename TSet>
TThroughSetter(TObject&, T, TSet) -> TThroughSetter<TObject, T, TSet>;

// A value that is a published property.
#define PASSED(Object, Name)                                                                                 \
    TThroughSetter                                                                                           \
    {                                                                                                        \
        Object, Object.Name(), [](auto& Of, const auto& Value) { Of.Set##Name(Value); }                      \
    }

inline void Pass(TDVWriter& To, int Value)
{
    To.WriteInteger(Value);
}
inline void Pass(TDVWriter& To, bool Value)
{
    To.WriteBoolean(Value);
}
inline void Pass(TDVWriter& To, double Value)
{
    To.WriteFloat(Value);
}
inline void Pass(TDVWriter& To, Currency Value)
{
    To.WriteCurrency(Value);
}
inline void Pass(TDVWriter& To, const QString& Value)
{
    To.WriteString(Value);
}
inline void Pass(TDVWriter& To, QDate Value)
{
    To.WriteDate(Value);
}
inline void Pass(TDVWriter& To, const QDateTime& Value)
{
    To.WriteDate(Value);
}
inline void Pass(TDVWriter& To, const QVariant& Value)
{
    To.WriteVariant(Value);
}
template <typename T>
void Pass(TDVWriter& To, TNullable<T> Field)
{
    To.WriteVariant(Field.Value == T() ? QVariant() : Field.Value);
}
template <typename T>
void Pass(TDVWriter& To, TAsFloat<T> Field)
{
    To.WriteFloat(Field.Value.ToDouble());
}
template <typename TObject, typename T, typename TSet>
void Pass(TDVWriter& To, const TThroughSetter<TObject, T, TSet>& Field)
{
    Pass(To, Field.Value);
}
template <typename T>
requires requires(const T& Object, TDVWriter& To)
{
    Object.WriteToStream(To);
}
void Pass(TDVWriter& To, const T& Object)
{
    Object.WriteToStream(To);
}

inline void Pass(TDVReader& From, int& Value)
{
    Value = From.ReadInteger();
}
inline void Pass(TDVReader& From, bool& Value)
{
    Value = From.ReadBoolean();
}
inline void Pass(TDVReader& From, double& Value)
{
    Value = From.ReadFloat();
}
inline void Pass(TDVReader& From, Currency& Value)
{
    Value = From.ReadCurrency();
}
inline void Pass(TDVReader& From, QString& Value)
{
    Value = From.ReadString();
}
inline void Pass(TDVReader& From, QDate& Value)
{
    Value = From.ReadDate().date();
}
inline void Pass(TDVReader& From, QDateTime& Value)
{
    Value = From.ReadDate();
}
inline void Pass(TDVReader& From, QVariant& Value)
{
    Value = From.ReadVariant();
}
template <typename T>
void Pass(TDVReader& From, TNullable<T> Field)
{
    Field.Value = From.ReadVariant().value<T>();
}
template <typename T>
void Pass(TDVReader& From, TAsFloat<T> Field)
{
    Field.Value = Currency(From.ReadFloat());
}
template <typename TObject, typename T, typename TSet>
void Pass(TDVReader& From, TThroughSetter<TObject, T, TSet>& Field)
{
    Pass(From, Field.Value);
    Field.Set(Field.Object, Field.Value);
}
template <typename T>
requires requires(T& Object, TDVReader& From)
{
    Object.ReadFromStream(From);
}
void Pass(TDVReader& From, T& Object)
{
    Object.ReadFromStream(From);
}

void PassAll(auto& Stream, auto&&... Fields)
{
    (Pass(Stream, Fields), ...);
}
