#include "Src/WS/WSLib/XMLValues.h"

#include "Platform/values/Errors.h"
#include "Platform/values/LocalDateTime.h"
#include "Platform/values/TypedText.h"

double XMLStrToFloat(const QString& Text)
{
    if (Text.isEmpty())
        return 0;
    bool Ok = false;
    const double Value = TextToFloat(Text, &Ok);
    return Ok ? Value : -1;
}

int WSXMLStrToInt(const QString& Text)
{
    return Text.toInt();
}

bool WSXMLStrToBool(const QString& Text)
{
    return Text.startsWith('T', Qt::CaseInsensitive) || Text.startsWith('1');
}

QDate WSXMLStrToDate(const QString& Text)
{
    return QDate::fromString(Text, "yyyy-MM-dd");
}

QVariant WSXMLStrToDateVar(const QString& Text)
{
    const QDate Date = WSXMLStrToDate(Text);
    return Date.isValid() ? Date : QVariant();
}

QTime WSXMLStrToTime(const QString& Text)
{
    return QTime::fromString(Text, "HH:mm:ss");
}

QDateTime WSXMLStrToDateTime(const QString& Text)
{
    const QDate Date = WSXMLStrToDate(Text.section('T', 0, 0));
    const QTime Time = WSXMLStrToTime(Text.section('T', 1));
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
