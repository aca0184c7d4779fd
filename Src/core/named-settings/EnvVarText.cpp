#include "Src/core/named-settings/EnvVarText.h"

#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/core/users/Scramble.h"

#include <QLocale>

#include <cmath>

namespace {

constexpr char DateForm[] = "dd.MM.yyyy";
constexpr char TimeForm[] = "HH:mm:ss";

// The day that stands for "none" in older rows.
const QDate NoDate(1899, 12, 30);

QVariant DateToText(const QDateTime& Value)
{
    if (!Value.isValid())
        return {};
    const QString Date = Value.toString(DateForm);
    return Value.time() == QTime(0, 0) ? Date : Date + ' ' + Value.toString(TimeForm);
}

std::optional<QDateTime> ReadDate(const QString& Text)
{
    const QDate Date = QDate::fromString(Text.section(' ', 0, 0), "d.M.yyyy");
    const QString Clock = Text.section(' ', 1).trimmed();
    const QTime Time = Clock.isEmpty() ? QTime(0, 0) : QTime::fromString(Clock, "H:m:s");
    if (!Date.isValid() || !Time.isValid())
        return {};
    return Date == NoDate ? QDateTime() : LocalDateTime(Date, Time);
}

// Invalid when the text is none of the type.
QVariant Read(const QString& Text, QMetaType Type)
{
    bool Ok = true;
    QVariant Value;
    if (Type == QMetaType::fromType<Currency>()) {
        Value = Currency::FromString(Text, &Ok);
        return Ok ? Value : QVariant();
    }
    switch (Type.id()) {
    case QMetaType::Int:
        Value = Text.toInt(&Ok);
        break;
    case QMetaType::Double:
        Value = Text.toDouble(&Ok);
        Ok = Ok && std::isfinite(Value.toDouble());
        break;
    case QMetaType::QTime:
        Value = QTime::fromString(Text, "H:m:s");
        Ok = Value.toTime().isValid();
        break;
    case QMetaType::QDate:
    case QMetaType::QDateTime: {
        const auto Date = ReadDate(Text);
        Ok = Date.has_value();
        Value = Type.id() == QMetaType::QDate ? QVariant(Date.value_or(QDateTime()).date())
                                              : QVariant(Date.value_or(QDateTime()));
        break;
    }
    default:
        throw EAssertion(QString("A named setting can't be a ") + Type.name());
    }
    return Ok ? Value : QVariant();
}

} // namespace

QVariant EnvVarToText(const QVariant& Value)
{
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return Value.value<Currency>().ToString();
    if (Value.metaType() == QMetaType::fromType<TSecret>())
        return SecretToText(Value.value<TSecret>());
    switch (Value.typeId()) {
    case QMetaType::Bool:
        return Value.toBool() ? "T" : "F";
    case QMetaType::Double:
        return QString::number(Value.toDouble(), 'f', QLocale::FloatingPointShortest);
    case QMetaType::QDate:
    case QMetaType::QDateTime:
        return DateToText(Value.toDateTime());
    case QMetaType::QTime:
        return Value.toTime().toString(TimeForm);
    default:
        return Value.isNull() ? QVariant() : Value.toString();
    }
}

QVariant TextToEnvVar(const QString& Name, const QString& Text, QMetaType Type)
{
    if (Type.id() == QMetaType::QString)
        return Text;
    if (Type == QMetaType::fromType<TSecret>())
        return QVariant::fromValue(TextToSecret(Text));
    if (Type.id() == QMetaType::Bool)
        return Text == "T";
    const QVariant Value = Read(Text.trimmed(), Type);
    if (!Value.isValid())
        throw EConvertError(
            QString("Настройката „%1“ съдържа „%2“, а това не е стойност за нея. Поправете я в общите "
                    "настройки.")
                .arg(Name, Text));
    return Value;
}
