#include "Library/values/Variants.h"

#include "Library/values/Value.h"

namespace {

bool IsArray(const QVariant& Value)
{
    return Value.typeId() == QMetaType::QVariantList;
}

} // namespace

int VarToIntDef(const QVariant& Value, int Default)
{
    return Value.isNull() ? Default : TValue(Value).ToInt();
}

int VarAsIntDef(const QVariant& Value, int Default)
{
    if (Value.typeId() != QMetaType::QString)
        return VarToIntDef(Value, Default);
    const QString Text = Value.toString();
    if (Text == "True" || Text == "False")
        return Text == "True";
    bool Ok = false;
    const int Number = Text.trimmed().toInt(&Ok);
    return Ok ? Number : Default;
}

qint64 VarToInt64Def(const QVariant& Value, qint64 Default)
{
    return Value.isNull() ? Default : TValue(Value).ToInteger();
}

double VarToFloatDef(const QVariant& Value, double Default)
{
    return Value.isNull() ? Default : TValue(Value).ToNumber();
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
