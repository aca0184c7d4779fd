#include "Library/values/Value.h"

#include "Platform/values/Format.h"
#include "Platform/values/LocalDateTime.h"
#include "Platform/values/TypedText.h"

#include <cmath>

namespace {

struct TUnassigned {
    friend bool operator==(TUnassigned, TUnassigned) { return true; }
};

constexpr qint64 Day = TValue::DayLength;

// Milliseconds on a calendar without time zones; day 0 is the Julian one.
qint64 Moment(QDate Date, QTime Time)
{
    return Date.toJulianDay() * Day + Time.msecsSinceStartOfDay();
}
QDate DateOf(qint64 Moment)
{
    return QDate::fromJulianDay(Moment / Day);
}
QTime TimeOf(qint64 Moment)
{
    return QTime::fromMSecsSinceStartOfDay(static_cast<int>(Moment % Day));
}

qint64 ReadMoment(const QString& Text)
{
    const QString Trimmed = Text.trimmed();
    const QString TimeText = Trimmed.section(' ', 1);
    return Moment(TextToDate(Trimmed.section(' ', 0, 0)),
                  TimeText.isEmpty() ? QTime(0, 0) : TextToTime(TimeText));
}

} // namespace

Q_DECLARE_METATYPE(TUnassigned)

QVariant Unassigned()
{
    return QVariant::fromValue(TUnassigned());
}
bool IsUnassigned(const QVariant& Value)
{
    return Value.metaType() == QMetaType::fromType<TUnassigned>();
}

TValue::TValue(const QDateTime& Value) : TValue(Value.date())
{
    if (FKind == Date)
        FInteger = Moment(Value.date(), Value.time());
}

TValue::TValue(const QVariant& Value) : FKind(Null)
{
    if (Value.isNull())
        return;
    switch (Value.typeId()) {
    case QMetaType::Bool:
        *this = Value.toBool();
        break;
    case QMetaType::Char:
    case QMetaType::SChar:
    case QMetaType::UChar:
    case QMetaType::Short:
    case QMetaType::UShort:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Long:
    case QMetaType::ULong:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
        *this = Value.toLongLong();
        break;
    case QMetaType::Float:
    case QMetaType::Double:
        *this = Value.toDouble();
        break;
    case QMetaType::QDate:
        *this = Value.toDate();
        break;
    case QMetaType::QDateTime:
        *this = Value.toDateTime();
        break;
    case QMetaType::QString:
        *this = Value.toString();
        break;
    default:
        if (Value.metaType() == QMetaType::fromType<Currency>())
            *this = Value.value<Currency>();
        else if (IsUnassigned(Value))
            FKind = Unassigned;
        else
            throw EConvertError("Invalid Variant Type.");
    }
}

void TValue::Own()
{
    if (FKind == Text)
        *this = ToText();
}

qint64 TValue::ToInteger() const
{
    if (FKind == Integer || FKind == Boolean || FKind == Unassigned)
        return FInteger;
    const double Nearest = std::nearbyint(ToNumber());
    if (!(std::fabs(Nearest) < 9223372036854775807.0))
        throw EConvertError("Числото е твърде голямо: " + ToText());
    return static_cast<qint64>(Nearest);
}

int TValue::ToInt() const
{
    const qint64 Result = ToInteger();
    if (Result != static_cast<int>(Result))
        throw EConvertError("Числото е твърде голямо: " + ToText());
    return static_cast<int>(Result);
}

double TValue::ToNumber() const
{
    switch (FKind) {
    case Number:
        return FNumber;
    case Money:
        return Currency::FromUnits(FInteger).ToDouble();
    case Null:
    case Date:
    case Text:
        return TextToFloat(ToText()); // only of a text that is a number
    default:
        return static_cast<double>(FInteger);
    }
}

Currency TValue::ToMoney() const
{
    if (FKind == Money)
        return Currency::FromUnits(FInteger);
    if (FKind == Integer)
        return Currency(FInteger);
    bool IsPlain = false;
    const Currency Plain = FKind == Text ? Currency::FromString(ToText(), &IsPlain) : Currency();
    return IsPlain ? Plain : Currency(ToNumber());
}

qint64 TValue::ToMoment() const
{
    return FKind == Date ? FInteger : ReadMoment(ToText());
}

TValue TValue::As(TKind Kind) const
{
    constexpr double Largest = 1e14; // that money holds
    TValue Result = *this;
    if (Kind == Date && FKind == Text) {
        Result = TValue(Date);
        Result.FInteger = ToMoment();
    } else if (Kind >= Integer && Kind <= Money && (FKind == Text || IsNumeric()) &&
               std::fabs(ToNumber()) < Largest) {
        Result = Kind == Money     ? TValue(ToMoney())
                 : Kind == Integer ? TValue(ToInteger())
                                   : TValue(ToNumber());
        if (Result.Numeric() != ToNumber())
            return *this;
    }
    return Result;
}

QDateTime TValue::ToDate() const
{
    return LocalDateTime(DateOf(ToMoment()), TimeOf(ToMoment()));
}

QString TValue::ToText() const
{
    switch (FKind) {
    case Boolean:
        return FInteger ? "True" : "False";
    case Integer:
        return QString::number(FInteger);
    case Number:
        return FormatFloat("", FNumber);
    case Money:
        return FormatFloat("", Currency::FromUnits(FInteger));
    case Date:
        return FormatDateTime(FInteger % Day == 0 ? "dd.mm.yyyy" : "dd.mm.yyyy hh:nn:ss",
                              QDateTime(DateOf(FInteger), TimeOf(FInteger), Qt::UTC));
    default:
        return FText.isNull() ? FLetters.toString() : FText;
    }
}

QVariant TValue::ToVariant() const
{
    switch (FKind) {
    case Unassigned:
        return ::Unassigned();
    case Null:
        return {};
    case Boolean:
        return FInteger != 0;
    case Integer:
        return FInteger;
    case Number:
        return FNumber;
    case Money:
        return Currency::FromUnits(FInteger);
    case Date:
        return ToDate();
    case Text:
        return ToText();
    }
    return {};
}

std::partial_ordering TValue::CompareMixed(const TValue& Other) const
{
    if (FKind == Text && Other.FKind == Text)
        return FLetters.compare(Other.FLetters) <=> 0;
    if (IsNull() || Other.IsNull())
        return std::partial_ordering::unordered;
    if (FKind == Date || Other.FKind == Date)
        return ToMoment() <=> Other.ToMoment();
    return ToNumber() <=> Other.ToNumber();
}
