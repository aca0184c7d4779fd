#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QVariant>

// Values as the user reads them. Decimal signs, thousand signs and names of months are those of the default
// QLocale; numbers round halves away from zero; a null value gives an empty text.

// Fills the places of a pattern: Format("Продажба %d на %s: %.2f", {No, Name, Sum}). A place is
// %[argument:][-][width][.precision]letter with one of the letters
//   d  whole number, the precision fills up with zeros     f  decimals by precision, 2 without one
//   u  the same, never negative                            n  as f, with thousand signs
//   x  hexadecimal                                         m  money with the currency sign
//   s  text, cut to the precision                          g  as short as possible
// A pattern and its arguments that don't fit are a programmer's mistake.
QString Format(const QString& Pattern, const QVariantList& Values);

// A number by a mask: 0 is a digit that always shows, # one that shows when there is something to show, a
// comma asks for thousand signs, other characters stand for themselves, in quotes every character does:
// `##00.## "%"`. After a semicolon stands the mask for negative numbers, after another the one for zero.
QString FormatFloat(const QString& Mask, double Value);
QString FormatFloat(const QString& Mask, Currency Value);

// A date by a mask of d, m, y, h, n (minutes), s and z (thousandths), in either letter case; m means minutes
// when it follows the hours. One letter gives the number, two fill it to two digits, three and four of d or m
// give the short and the long name. / and : are the separators of the locale; what stands in quotes stays.
QString FormatDateTime(const QString& Mask, const QDateTime& Value);
QString FormatDateTime(const QString& Mask, QDate Value);

// Whatever a field holds, by the mask of its column: a number, a date, or a text that needs none.
QString FormatValue(const QString& Mask, const QVariant& Value);
