#pragma once

#include "Library/DVObjectDataSet/ODSInterface.h"

#include <QMetaProperty>

#include <functional>
#include <optional>

QMetaProperty FindProperty(const QMetaObject& Class, const char* Name); // raises when there is none

// Reads a published property of many objects, as directly as its type allows.
class TPropertyReader {
public:
    explicit TPropertyReader(const QMetaProperty& Property);
    TValue operator()(const QObject& Object) const { return FRead(Object, *this); }

    QMetaProperty Property;
    int Index;

private:
    TValue (*FRead)(const QObject& Object, const TPropertyReader& Reader);
};

// One column of a TObjectList: a published property by its name, or a function for what is worked out.
//
//     {"NAME", "Name", 60} // as wide as the text may be
//     {"TOTAL", [](const TLine& Line) { return Line.Price() * Line.Quantity(); }}
//     {"PACKS", &TLine::Packs, [](TLine& Line, const QVariant& Packs) { Line.SetPacks(Packs.toInt()); }}
//
// A property without a setter and a function alone are read-only: writing them changes nothing. A function
// that answers with a std::optional has rows without a value.
template <typename T>
class TObjectColumn {
    template <typename V>
    struct TOf {
        using TPlain = V;
        static TValue Value(V Found) { return TValue(std::move(Found)); }
    };
    template <typename V>
    struct TOf<std::optional<V>> {
        using TPlain = V;
        static TValue Value(const std::optional<V>& Found)
        {
            return Found ? TValue(*Found) : TValue::OfNull();
        }
    };

public:
    using TReader = std::function<TValue(const T&)>;
    using TWriter = std::function<void(T&, const QVariant&)>;

    TObjectColumn(const QString& Name, const char* Property, int Size = 0)
    {
        const QMetaProperty Found = FindProperty(T::staticMetaObject, Property);
        Def = {Name, KindOf(Found.metaType()), Size};
        Read = TPropertyReader(Found);
        Write = [Found](T& Object, const QVariant& Value) { Found.write(&Object, Value); };
    }

    template <std::invocable<const T&> TFunction>
    TObjectColumn(const QString& Name, TFunction Function, int Size = 0)
        : TObjectColumn(Name, Function, TWriter(), Size)
    {}

    template <std::invocable<const T&> TFunction>
    TObjectColumn(const QString& Name, TFunction Function, TWriter Writer, int Size = 0)
        : Write(std::move(Writer))
    {
        using TResult = TOf<std::decay_t<std::invoke_result_t<TFunction, const T&>>>;
        Def = {Name, KindOf(QMetaType::fromType<typename TResult::TPlain>()), Size};
        Read = [Function](const T& Object) { return TResult::Value(std::invoke(Function, Object)); };
    }

    TPropFieldDef Def;
    TReader Read;
    TWriter Write;
};
