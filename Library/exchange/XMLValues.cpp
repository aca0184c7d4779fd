#include "Library/exchange/XMLValues.h"

#include "Platform/values/Errors.h"
#include "Platform/values/LocalDateTime.h"
#include "Platform/values/TypedText.h"

#include <cmath>
#include <limits>

std::optional<double> NumberIn(const QString& Text)
{
    const QString Written = Text.trimmed();
    return Written.isEmpty() ? std::nullopt : std::optional(TextToFloat(Written));
}

std::optional<int> WholeIn(const QString& Text)
{
    const std::optional<double> Number = NumberIn(Text);
    if (!Number)
        return {};
    if (*Number != std::trunc(*Number) || std::abs(*Number) > std::numeric_limits<int>::max())
        throw EConvertError(QString("„%1“ не е цяло число.").arg(Text.trimmed()));
    return static_cast<int>(*Number);
}

QDate DateIn(const QString& Text)
{
    constexpr int Length = 10;
    const QString Written = Text.trimmed();
    const QDate Date = QDate::fromString(Written.left(Length), Qt::ISODate);
    const bool EndsThere = Written.size() <= Length || !Written[Length].isDigit();
    if (!Written.isEmpty() && !(Date.isValid() && EndsThere))
        throw EConvertError(QString("„%1“ не е дата.").arg(Written.left(40)));
    return Date;
}

bool WSXMLStrToBool(const QString& Text)
{
    return Text.startsWith('T', Qt::CaseInsensitive) || Text.startsWith('1');
}

QDateTime WSXMLStrToDateTime(const QString& Text)
{
    const QDate Date = QDate::fromString(Text.section('T', 0, 0), "yyyy-MM-dd");
    const QTime Time = QTime::fromString(Text.section('T', 1), "HH:mm:ss");
    return Date.isValid() && Time.isValid() ? LocalDateTime(Date, Time) : QDateTime();
}

QDate StrToDateDMY(const QString& Text)
{
    const QDate Date = QDate::fromString(Text, "dd.MM.yyyy");
    if (!Date.isValid())
        throw EConvertError(QString("\"%1\" не е дата във вида ДД.ММ.ГГГГ.").arg(Text));
    return Date;
}

QString DateToStrDMY(const QDate& Date)
{
    return Date.toString("dd.MM.yyyy");
}
