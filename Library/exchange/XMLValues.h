#pragma once

#include "Platform/values/Errors.h"

#include <QDateTime>
#include <QString>

#include <optional>

// What a service or another program wrote is a value, nothing (an empty text), or a fault, which raises
// EConvertError: what can't be read is neither 0 nor today.

std::optional<double> NumberIn(const QString& Text); // with a point or a comma
std::optional<int> WholeIn(const QString& Text);     // 12, also as 12.000
QDate DateIn(const QString& Text);                   // 2024-03-05, whatever time stands behind it

// OrNone(NumberIn, Text): for what is only shown, or asked for later.
template <typename T>
T OrNone(T (*Read)(const QString&), const QString& Text)
try {
    return Read(Text);
} catch (const EConvertError&) {
    return {};
}

// A text that is none of these reads as false, and as no time.
bool WSXMLStrToBool(const QString& Text);          // true for what begins with T or 1
QDateTime WSXMLStrToDateTime(const QString& Text); // 2024-03-05T14:07:09

// 05.03.2024; the first raises on anything else.
QDate StrToDateDMY(const QString& Text);
QString DateToStrDMY(const QDate& Date);
