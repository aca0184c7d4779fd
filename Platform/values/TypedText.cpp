#include "Platform/values/TypedText.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Format.h"
#include "Platform/values/LocalDateTime.h"

#include <QLocale>

#include <cmath>

namespace {

QDateTime ReadDateTime(const QString& Text)
{
    const QString Trimmed = Text.trimmed();
    const int Space = Trimmed.indexOf(' ');
    return LocalDateTime(TextToDate(Trimmed.left(Space)),
                         Space < 0 ? QTime(0, 0) : TextToTime(Trimmed.mid(Space + 1)));
}

int ReadInteger(const QString& Text)
{
    bool Ok = false, IsWhole = false;
    const int Value = Text.trimmed().toInt(&Ok);
    if (Ok)
        return Value;
    (void)Text.trimmed().toLongLong(&IsWhole);
    throw EConvertError(
        QString(IsWhole ? "„%1“ е прекалено голямо число. Може би е баркод." : "„%1“ не е цяло число.")
            .arg(Text));
}

qint64 ReadLargeInt(const QString& Text)
{
    bool Ok = false;
    const qint64 Units = Currency::FromString(Text, &Ok).Units();
    if (!Ok)
        throw EConvertError(QString("„%1“ не е число.").arg(Text));
    return (Units + (Units < 0 ? -5000 : 5000)) / 10000; // halves away from zero
}

bool ReadBoolean(const QString& Text)
{
    const QString Word = Text.trimmed();
    if (Word.compare("True", Qt::CaseInsensitive) == 0)
        return true;
    return Word.compare("False", Qt::CaseInsensitive) != 0 && ReadInteger(Word) != 0;
}

QVariant ReadVariant(const QString& Text, const QVariant& Current)
{
    try {
        switch (Current.typeId()) {
        case QMetaType::UnknownType: {
            bool Ok = false;
            const int Whole = Text.trimmed().toInt(&Ok);
            return Ok ? QVariant(Whole) : QVariant(CalcExpression(Text));
        }
        case QMetaType::Int:
        case QMetaType::UInt:
        case QMetaType::LongLong:
            return ReadInteger(Text);
        case QMetaType::Double:
            return CalcExpression(Text);
        case QMetaType::QDate:
            return TextToDate(Text);
        case QMetaType::QDateTime:
            return ReadDateTime(Text);
        case QMetaType::Bool:
            return ReadBoolean(Text);
        default:
            if (Current.typeId() == qMetaTypeId<Currency>())
                return Currency(CalcExpression(Text));
            return Text;
        }
    } catch (const EConvertError&) {
        return Text;
    }
}

// Sums of products of numbers, signs and parentheses.
class TCalculator {
public:
    explicit TCalculator(const QString& Text) : FText(Text) {}

    double Result()
    {
        const double Value = Sum();
        if (Next() != '\0')
            Fail();
        if (!std::isfinite(Value))
            throw ECalcError("Деление на нула.");
        return Value;
    }

private:
    double Sum()
    {
        double Value = Product();
        for (;;)
            if (Take('+'))
                Value += Product();
            else if (Take('-'))
                Value -= Product();
            else
                return Value;
    }

    double Product()
    {
        double Value = Factor();
        for (;;)
            if (Take('*'))
                Value *= Factor();
            else if (Take('/'))
                Value /= Factor();
            else
                return Value;
    }

    double Factor()
    {
        if (++FDepth > 200)
            Fail();
        double Value = 0;
        if (Take('-')) {
            Value = -Factor();
        } else if (Take('+')) {
            Value = Factor();
        } else if (Take('(')) {
            Value = Sum();
            if (!Take(')'))
                Fail();
        } else {
            Value = Number();
        }
        --FDepth;
        return Value;
    }

    double Number()
    {
        Next();
        QString Digits;
        for (; FAt < FText.size() && (FText[FAt].isDigit() || FText[FAt] == '.' || FText[FAt] == ','); ++FAt)
            Digits += FText[FAt];
        bool Ok = false;
        const double Value = TextToFloat(Digits, &Ok);
        if (!Ok)
            Fail();
        return Value;
    }

    QChar Next()
    {
        while (FAt < FText.size() && FText[FAt].isSpace())
            ++FAt;
        return FAt < FText.size() ? FText[FAt] : QChar('\0');
    }

    bool Take(QChar Wanted)
    {
        if (Next() != Wanted)
            return false;
        ++FAt;
        return true;
    }

    [[noreturn]] void Fail() const { throw ECalcError(QString("„%1“ не е число или сметка.").arg(FText)); }

    const QString& FText;
    int FAt = 0;
    int FDepth = 0;
};

} // namespace

TDVEditDataType EditTypeOf(QMetaType Type)
{
    if (Type == QMetaType::fromType<Currency>())
        return etFloat;
    if (Type.flags() & QMetaType::IsEnumeration)
        return etInteger;
    switch (Type.id()) {
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Short:
    case QMetaType::UShort:
    case QMetaType::UChar:
        return etInteger;
    case QMetaType::LongLong:
        return etLargeInt;
    case QMetaType::Double:
    case QMetaType::Float:
        return etFloat;
    case QMetaType::Bool:
        return etBoolean;
    case QMetaType::QDate:
        return etDate;
    case QMetaType::QTime:
        return etTime;
    case QMetaType::QDateTime:
        return etDateTime;
    case QMetaType::QVariant:
        return etVariant;
    case QMetaType::QString:
    case QMetaType::QChar:
        return etString;
    default:
        return etUnknown;
    }
}

QDate TextToDate(const QString& Text)
{
    const struct {
        const char* Format;
        bool ShortYear; // belongs to this century
    } Forms[] = {
        {"d.M.yyyy", false}, {"d.M.yy", true}, {"ddMMyyyy", false}, {"ddMMyy", true}, {"yyyy-MM-dd", false}};
    for (const auto& Form : Forms)
        if (const QDate Date = QDate::fromString(Text.trimmed(), Form.Format); Date.isValid())
            return Form.ShortYear ? Date.addYears(100) : Date;
    throw EConvertError(QString("„%1“ не е дата.").arg(Text));
}

QTime TextToTime(const QString& Text)
{
    for (const char* Format : {"H:m", "H:m:s", "HHmm"})
        if (const QTime Time = QTime::fromString(Text.trimmed(), Format); Time.isValid())
            return Time;
    throw EConvertError(QString("„%1“ не е час.").arg(Text));
}

double TextToFloat(const QString& Text, bool* Ok)
{
    bool IsNumber = false;
    const double Value = QString(Text).replace(',', '.').toDouble(&IsNumber);
    IsNumber = IsNumber && std::isfinite(Value);
    if (Ok)
        *Ok = IsNumber;
    else if (!IsNumber)
        throw EConvertError(QString("„%1“ не е число.").arg(Text));
    return IsNumber ? Value : 0;
}

double CalcExpression(const QString& Text)
{
    return TCalculator(Text).Result();
}

QString ValueToText(const QVariant& Value, TDVEditDataType Type, const QString& DisplayFormat)
{
    if (Value.isNull())
        return {};
    switch (Type) {
    case etUnknown:
        throw EConvertError("Cannot convert etUnknown to string. EditDataType not specified.");
    case etInteger:
    case etLargeInt:
        return DisplayFormat.isEmpty() ? QString::number(Value.toLongLong())
                                       : FormatValue(DisplayFormat, Value);
    case etFloat: {
        if (!DisplayFormat.isEmpty())
            return FormatValue(DisplayFormat, Value);
        QLocale Plain;
        Plain.setNumberOptions(QLocale::OmitGroupSeparator);
        return Plain.toString(Value.toDouble(), 'g', QLocale::FloatingPointShortest);
    }
    case etBoolean:
        return Value.toBool() ? "True" : "False";
    case etDate:
        return DisplayFormat.isEmpty() ? Value.toDate().toString("dd.MM.yyyy")
                                       : FormatValue(DisplayFormat, Value);
    case etTime:
        return DisplayFormat.isEmpty() ? Value.toTime().toString("HH:mm") : FormatValue(DisplayFormat, Value);
    case etDateTime:
        return DisplayFormat.isEmpty() ? Value.toDateTime().toString("dd.MM.yyyy HH:mm")
                                       : FormatValue(DisplayFormat, Value);
    default:
        return Value.toString();
    }
}

void CheckStorable(const QString& Text)
{
    for (const char32_t Code : Text.toUcs4())
        if (const QString Character = QString::fromUcs4(&Code, 1); !FitsWin1251(Character))
            throw EConvertError("Знакът „" + Character +
                                "“ не може да бъде записан. Заменете го с букви на кирилица или латиница.");
}

QVariant TextToValue(const QString& Text, TDVEditDataType Type, const QVariant& Current)
{
    if (Text.trimmed().isEmpty())
        return {};
    switch (Type) {
    case etUnknown:
        throw EConvertError("Cannot convert string to etUnknown. EditDataType not specified.");
    case etString:
        CheckStorable(Text);
        return Text;
    case etInteger:
        return ReadInteger(Text);
    case etLargeInt:
        return ReadLargeInt(Text);
    case etFloat:
        return CalcExpression(Text);
    case etBoolean:
        return ReadBoolean(Text);
    case etDate:
        return TextToDate(Text);
    case etTime:
        return TextToTime(Text);
    case etDateTime:
        return ReadDateTime(Text);
    case etVariant:
        return ReadVariant(Text, Current);
    }
    return {};
}
