#include "Platform/data/RowFilter.h"

#include "Platform/data/CompareValues.h"
#include "Platform/values/Decimal.h"

#include <QDate>
#include <QRegularExpression>

#include <algorithm>

namespace {

bool IsNumber(TFieldType Type)
{
    return Type == TFieldType::Integer || Type == TFieldType::LargeInt || Type == TFieldType::Float ||
           Type == TFieldType::Currency;
}

// A single value, or a stretch of time that ends just before Next.
struct TSpan {
    QVariant From;
    QVariant Next; // invalid for a single value
};

std::optional<TSpan> ReadNumber(QString Text)
{
    bool Ok = false;
    const Currency Value = Currency::FromString(Text.remove(' '), &Ok);
    return Ok ? std::optional(TSpan{QVariant::fromValue(Value), {}}) : std::nullopt;
}

std::optional<TSpan> ReadPeriod(const QString& Text)
{
    static const QRegularExpression Parts(R"(^(?:(?:(\d{1,2})\.)?(\d{1,2})\.)?(\d{4}|\d{2})$)");
    const auto Match = Parts.match(Text);
    if (!Match.hasMatch())
        return {};
    const bool HasDay = !Match.captured(1).isEmpty(), HasMonth = !Match.captured(2).isEmpty();
    int Year = Match.captured(3).toInt();
    if (Match.captured(3).size() == 2) {
        if (!HasDay)
            return {}; // "05.20" is the beginning of "05.2024"
        Year += 2000;
    }
    const QDate From(Year, HasMonth ? Match.captured(2).toInt() : 1, HasDay ? Match.captured(1).toInt() : 1);
    if (!From.isValid())
        return {};
    return TSpan{From, HasDay ? From.addDays(1) : HasMonth ? From.addMonths(1) : From.addYears(1)};
}

// Reads whatever isn't a plain text: a bound, a range or a single value.
std::optional<TRowFilter> ReadBounds(const QString& Field, const QString& Typed,
                                     std::optional<TSpan> (*Read)(QString Text))
{
    static const QRegularExpression Bound(R"(^([<>]=?|=)\s*(.+)$)");
    static const QRegularExpression Range(R"(^(.+?)\s*-\s*(.+)$)");
    const auto UpTo = [&](const TSpan& End) {
        return End.Next.isValid() ? TRowCondition{{Field}, EIs::Below, End.Next}
                                  : TRowCondition{{Field}, EIs::AtMost, End.From};
    };
    if (const auto Match = Bound.match(Typed); Match.hasMatch()) {
        const auto Value = Read(Match.captured(2));
        const QString Sign = Match.captured(1);
        if (!Value)
            return {};
        if (Sign == "<")
            return TRowFilter{{{Field}, EIs::Below, Value->From}};
        if (Sign == ">=")
            return TRowFilter{{{Field}, EIs::AtLeast, Value->From}};
        if (Sign == "<=")
            return TRowFilter{UpTo(*Value)};
        if (Sign == ">")
            return TRowFilter{Value->Next.isValid() ? TRowCondition{{Field}, EIs::AtLeast, Value->Next}
                                                    : TRowCondition{{Field}, EIs::Above, Value->From}};
        return TRowFilter{{{Field}, EIs::AtLeast, Value->From}, UpTo(*Value)};
    }
    if (const auto Match = Range.match(Typed); Match.hasMatch()) {
        const auto From = Read(Match.captured(1)), To = Read(Match.captured(2));
        return From && To ? std::optional(TRowFilter{{{Field}, EIs::AtLeast, From->From}, UpTo(*To)})
                          : std::nullopt;
    }
    const auto Value = Read(Typed);
    return Value ? std::optional(TRowFilter{{{Field}, EIs::AtLeast, Value->From}, UpTo(*Value)})
                 : std::nullopt;
}

// Money is looked for as it is shown: 12,50.
QString SearchedText(const QVariant& Value)
{
    const bool IsMoney = Value.typeId() == qMetaTypeId<Currency>();
    return IsMoney ? TDecimal(Value.value<Currency>()).ToText(2) : Value.toString();
}

} // namespace

bool TRowCondition::Holds(const QVariant& FieldValue) const
{
    if (FieldValue.isNull())
        return false;
    if (Is == EIs::Containing)
        return SearchedText(FieldValue).contains(Value.toString(), Qt::CaseInsensitive);
    if (Is == EIs::OneOf) {
        const QVariantList Values = Value.toList();
        return std::any_of(Values.begin(), Values.end(),
                           [&](const QVariant& Each) { return CompareValues(FieldValue, Each) == 0; });
    }
    const bool IsMoment = FieldValue.typeId() == QMetaType::QDateTime && Value.typeId() == QMetaType::QDate;
    const int Order = CompareValues(FieldValue, IsMoment ? QVariant(Value.toDate().startOfDay()) : Value);
    switch (Is) {
    case EIs::Above:
        return Order > 0;
    case EIs::Below:
        return Order < 0;
    case EIs::AtLeast:
        return Order >= 0;
    default:
        return Order <= 0;
    }
}

bool Passes(const TRowFilter& Filter, const std::function<QVariant(const QString& Field)>& ValueOf)
{
    return std::all_of(Filter.begin(), Filter.end(), [&](const TRowCondition& Condition) {
        return Condition.ByNone !=
               std::any_of(Condition.Fields.begin(), Condition.Fields.end(),
                           [&](const QString& Field) { return Condition.Holds(ValueOf(Field)); });
    });
}

std::optional<TRowFilter> ReadFilter(const TFieldDef& Field, const QString& Typed)
{
    const QString Text = Typed.trimmed();
    if (Text.isEmpty())
        return TRowFilter();
    if (Field.Type == TFieldType::Date || Field.Type == TFieldType::DateTime)
        return ReadBounds(Field.Name, Text, [](QString Part) { return ReadPeriod(Part); });
    if (!IsNumber(Field.Type))
        return WordsFilter({Field.Name}, Text);
    static const QRegularExpression Digits(R"(^-?[\d.,]+$)");
    if (Digits.match(Text).hasMatch())
        return TRowFilter{{{Field.Name}, EIs::Containing, QString(Text).replace(',', '.')}};
    return ReadBounds(Field.Name, Text, ReadNumber);
}

TRowFilter WordsFilter(const QStringList& Fields, const QString& Typed)
{
    TRowFilter Filter;
    for (const QString& Word : Typed.simplified().split(' ', Qt::SkipEmptyParts)) {
        const bool ByNone = Word.startsWith('!');
        if (Word.size() > ByNone)
            Filter.push_back({Fields, EIs::Containing, Word.mid(ByNone), ByNone});
    }
    return Filter;
}
