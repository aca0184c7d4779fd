#include "Platform/data/CompareValues.h"

#include "Platform/data/DataSet.h"

#include <QCollator>

namespace {

template <typename T>
int Order(const T& A, const T& B)
{
    return A < B ? -1 : B < A ? 1 : 0;
}

int CompareTexts(const QString& A, const QString& B, bool CaseInsensitive)
{
    thread_local QCollator Exact, Folded = [] {
        QCollator Collator;
        Collator.setCaseSensitivity(Qt::CaseInsensitive);
        return Collator;
    }();
    return (CaseInsensitive ? Folded : Exact).compare(A, B);
}

bool IsWhole(int Type)
{
    return Type == QMetaType::Int || Type == QMetaType::LongLong;
}

} // namespace

int CompareValues(const QVariant& A, const QVariant& B, bool CaseInsensitive)
{
    if (A.isNull() || B.isNull())
        return Order(!A.isNull(), !B.isNull());
    const int TypeA = A.typeId(), TypeB = B.typeId();
    if (TypeA == QMetaType::QString && TypeB == QMetaType::QString)
        return CompareTexts(A.toString(), B.toString(), CaseInsensitive);
    if (IsWhole(TypeA) && IsWhole(TypeB))
        return Order(A.toLongLong(), B.toLongLong());
    if (TypeA == qMetaTypeId<Currency>() && TypeB == TypeA)
        return Order(A.value<Currency>(), B.value<Currency>());
    if (const QPartialOrdering Result = QVariant::compare(A, B); Result != QPartialOrdering::Unordered)
        return Result == QPartialOrdering::Less ? -1 : Result == QPartialOrdering::Greater ? 1 : 0;
    bool NumberA = false, NumberB = false;
    const double X = A.toDouble(&NumberA), Y = B.toDouble(&NumberB);
    return NumberA && NumberB ? Order(X, Y) : CompareTexts(A.toString(), B.toString(), CaseInsensitive);
}

bool SameValue(const QVariant& Value, const QVariant& Key, int Options)
{
    if (Options == TDataSet::Exact || Value.isNull() || Key.isNull() || Value.typeId() != QMetaType::QString)
        return Value.typeId() == QMetaType::QString && Key.typeId() == QMetaType::QString
                   ? Value.toString() == Key.toString()
                   : CompareValues(Value, Key) == 0;
    const Qt::CaseSensitivity Case =
        Options & TDataSet::CaseInsensitive ? Qt::CaseInsensitive : Qt::CaseSensitive;
    if (Options & TDataSet::PartialKey)
        return Value.toString().startsWith(Key.toString(), Case);
    return Value.toString().compare(Key.toString(), Case) == 0;
}
