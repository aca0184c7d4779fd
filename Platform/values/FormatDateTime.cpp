#include "Platform/values/Format.h"

#include <QLocale>

namespace {

// The sign between day, month and year, or hours and minutes, as the locale's short format has it.
QChar Separator(const QString& ShortFormat, QChar Usual)
{
    for (QChar Char : ShortFormat)
        if (Char.isPunct() && Char != '\'')
            return Char;
    return Usual;
}

QString Number(int Value, qsizetype Digits)
{
    return QString::number(Value).rightJustified(Digits, '0');
}

QString Year(int Value, qsizetype Letters)
{
    return Letters <= 2 ? Number(Value % 100, 2) : Number(Value, 4);
}

} // namespace

QString FormatDateTime(const QString& Mask, const QDateTime& Value)
{
    if (!Value.isValid())
        return {};
    const QDate Date = Value.date();
    const QTime Time = Value.time();
    const QLocale Locale;
    QString Result;
    bool AfterHours = false;
    for (qsizetype At = 0; At < Mask.size();) {
        const QChar Char = Mask[At].toLower();
        qsizetype End = At + 1;
        if (Char == '"' || Char == '\'') {
            End = Mask.indexOf(Mask[At], End);
            End = End < 0 ? Mask.size() : End;
            Result += Mask.mid(At + 1, End - At - 1);
            At = End + 1;
            continue;
        }
        while (Char.isLetter() && End < Mask.size() && Mask[End].toLower() == Char)
            ++End;
        const qsizetype Letters = End - At;
        const auto Named = Letters == 3 ? QLocale::ShortFormat : QLocale::LongFormat;
        switch (Char.unicode()) {
        case 'd':
            Result += Letters <= 2 ? Number(Date.day(), Letters) : Locale.dayName(Date.dayOfWeek(), Named);
            break;
        case 'm':
            Result += AfterHours     ? Number(Time.minute(), Letters)
                      : Letters <= 2 ? Number(Date.month(), Letters)
                                     : Locale.monthName(Date.month(), Named);
            break;
        case 'y':
            Result += Year(Date.year(), Letters);
            break;
        case 'h':
            Result += Number(Time.hour(), Letters);
            break;
        case 'n':
            Result += Number(Time.minute(), Letters);
            break;
        case 's':
            Result += Number(Time.second(), Letters);
            break;
        case 'z':
            Result += Number(Time.msec(), Letters);
            break;
        case '/':
            Result += Separator(Locale.dateFormat(QLocale::ShortFormat), '/');
            break;
        case ':':
            Result += Separator(Locale.timeFormat(QLocale::ShortFormat), ':');
            break;
        default:
            Result += Mask.mid(At, Letters);
        }
        if (Char.isLetter())
            AfterHours = Char == 'h';
        At = End;
    }
    return Result;
}

QString FormatDateTime(const QString& Mask, QDate Value)
{
    return Value.isValid() ? FormatDateTime(Mask, QDateTime(Value, QTime(0, 0), Qt::UTC)) : QString();
}
