#include "Library/values/Variants.h"

#include "Library/values/Value.h"
#include "Platform/values/TypedText.h"

namespace {

bool IsText(const QVariant& Value)
{
    return Value.typeId() == QMetaType::QString;
}

bool IsArray(const QVariant& Value)
{
    return Value.typeId() == QMetaType::QVariantList;
}

template <typename T, typename TRead>
T ReadText(const QVariant& Value, T Default, TRead Read)
{
    const QString Text = Value.toString();
    if (Text == "True" || Text == "False")
        return Text == "True";
    bool Ok = false;
    const T Number = Read(Text.trimmed(), &Ok);
    return Ok ? Number : Default;
}

} // namespace

int VarToIntDef(const QVariant& Value, int Default)
{
    return Value.isNull() ? Default : TValue(Value).ToInt();
}

int VarAsIntDef(const QVariant& Value, int Default)
{
    const auto Read = [](const QString& Text, bool* Ok) { return Text.toInt(Ok); };
    return IsText(Value) ? ReadText(Value, Default, Read) : VarToIntDef(Value, Default);
}

qint64 VarToInt64Def(const QVariant& Value, qint64 Default)
{
    return Value.isNull() ? Default : TValue(Value).ToInteger();
}

double VarToFloatDef(const QVariant& Value, double Default)
{
    return Value.isNull() ? Default : TValue(Value).ToNumber();
}

double VarAsFloatDef(const QVariant& Value, double Default)
{
    return IsText(Value) ? ReadText(Value, Default, TextToFloat) : VarToFloatDef(Value, Default);
}

Currency VarToCurrDef(const QVariant& Value, Currency Default)
{
    return Value.isNull() ? Default : TValue(Value).ToMoney();
}

TVariantRelation CompareVariants(const QVariant& A, const QVariant& B)
{
    if (IsArray(A) || IsArray(B))
        return CompareVariantArrays(A, B);
    const std::partial_ordering Order = TValue(A) <=> TValue(B);
    return Order == 0 ? vrEqual : Order < 0 ? vrLess : Order > 0 ? vrGreater : vrNotComparable;
}

TVariantRelation CompareVariantArrays(const QVariant& A, const QVariant& B)
{
    if (!IsArray(A) || !IsArray(B))
        return vrNotComparable;
    const QVariantList ItemsA = A.toList();
    const QVariantList ItemsB = B.toList();
    for (qsizetype Index = 0; Index < std::min(ItemsA.size(), ItemsB.size()); ++Index)
        if (const auto Relation = CompareVariants(ItemsA[Index], ItemsB[Index]); Relation != vrEqual)
            return Relation;
    return ItemsA.size() == ItemsB.size() ? vrEqual : ItemsA.size() < ItemsB.size() ? vrLess : vrGreater;
}
