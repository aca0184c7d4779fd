#pragma once

#include "Library/DVObjectDataSet/ODSInterface.h"

#include <QMetaProperty>

#include <functional>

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
// A property without a setter and a function alone are read-only: writing them changes nothing.
template <typename T>
class TObjectColumn {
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
        : Read([Function](const T& Object) { return TValue(std::invoke(Function, Object)); }),
          Write(std::move(Writer))
    {
        using TResult = std::decay_t<std::invoke_result_t<TFunction, const T&>>;
        Def = {Name, KindOf(QMetaType::fromType<TResult>()), Size};
    }

    TPropFieldDef Def;
    TReader Read;
    TWriter Write;
};
