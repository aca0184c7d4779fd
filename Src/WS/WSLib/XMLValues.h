#pragma once

#include <QDateTime>
#include <QString>
#include <QVariant>

// Numbers, dates and flags as web services write them. A text that isn't one reads as the value given here; a
// date or time then is null.

double XMLStrToFloat(const QString& Text); // with a point or a comma; 0 for an empty text, -1 for another
inline constexpr auto& WSXMLStrToFloat = XMLStrToFloat;
int WSXMLStrToInt(const QString& Text);            // 0
bool WSXMLStrToBool(const QString& Text);          // true for what begins with T or 1
QDate WSXMLStrToDate(const QString& Text);         // 2024-03-05
QVariant WSXMLStrToDateVar(const QString& Text);   // the same for a database column
QTime WSXMLStrToTime(const QString& Text);         // 14:07:09
QDateTime WSXMLStrToDateTime(const QString& Text); // 2024-03-05T14:07:09

// 05.03.2024; the first raises on anything else.
QDate StrToDateDMY(const QString& Text);
QString DateToStrDMY(const QDate& Date);
