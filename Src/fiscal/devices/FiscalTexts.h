#pragma once

#include "Src/fiscal/devices/FiscalPrinter.h"

// How amounts, names and times are written in the commands of the devices.

// The text in the device's alphabet. A control character inside it would end the frame early, so only tabs
// and line feeds stay.
QByteArray DeviceBytes(const QString& Text);

// Two decimals, half a cent away from zero: "-3.50".
QString FormatAmount(Currency Value);

// "2.500;"
QString FormatQuantity(double Value);

inline QString TruncateText(const QString& Text, int Width)
{
    return Text.left(Width);
}

// Two lines of a receipt in one text, each cut to the width.
QString JoinLines(const QString& Text1, const QString& Text2, int Width);

// "Б", "B" and "2" all mean the second tax group; so does a text that is none of these.
QString VatGroupLetter(const QString& Text);
QString VatGroupDigit(const QString& Text);

// "31-12-24 23:59:59"
QString DateTimeText(const QDateTime& DateTime);

// The letters before a text that set its size and shape.
QString StyledText(const QString& Text, const std::optional<TFiscalTextStyle>& Style);

// A device that prints a serial number and a fiscal memory number ends its self-description with them.
TDiagnosticInfo ReadDiagnostic(const QString& Text, const QStringList& Fields);
