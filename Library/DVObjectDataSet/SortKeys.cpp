#include "Library/DVObjectDataSet/SortKeys.h"

#include "Library/DVObjectDataSet/ColumnReader.h"
#include "Library/DVObjectDataSet/SortView.h"

#include <cmath>
#include <limits>

namespace {

constexpr double Null = -std::numeric_limits<double>::infinity();

// Whole numbers, money and dates all keep their order as floating point.
double Number(const TValue& Value)
{
    return Value.IsNull() || std::isnan(Value.Numeric()) ? Null : Value.Numeric();
}

} // namespace

TSortKeys::TSortKeys(const TColumnReader& Column, int Rows, bool Descending) : FDescending(Descending)
{
    if (Column.Kind() >= EPropKind::Bytes)
        throw EObjectSortView("Can not compare");
    const QCollator Collator;
    const QCollatorSortKey NoText = Collator.sortKey({});
    FNumbers.reserve(Rows);
    for (int Row = 0; Row < Rows; ++Row) {
        const TValue Value = Column.Read(Row);
        const bool IsText = Value.Kind() == TValue::Text;
        FNumbers.push_back(IsText ? 0 : Number(Value));
        if (!IsText)
            continue;
        FTexts.reserve(Rows);
        FTexts.resize(Row, NoText);
        FTexts.push_back(Collator.sortKey(Value.ToText()));
    }
    if (!FTexts.empty())
        FTexts.resize(Rows, NoText);
}

int TSortKeys::Compare(int RowA, int RowB) const
{
    const double A = FNumbers[RowA], B = FNumbers[RowB];
    int Result = A < B ? -1 : A > B ? 1 : 0;
    if (Result == 0 && !FTexts.empty())
        Result = FTexts[RowA].compare(FTexts[RowB]);
    return FDescending ? -Result : Result;
}
