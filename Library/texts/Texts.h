#pragma once

#include <QByteArrayView>
#include <QStringList>

// The text without the Chars at its start, or at its end.
QString TrimLeftChar(const QString& Text, QChar Char);
QString TrimRightChar(const QString& Text, QChar Char);

// The text filled up to a width, on the left or on the right; a longer one stays whole.
QString PadLeftChar(const QString& Text, QChar Char, int Width);
QString PadRightChar(const QString& Text, QChar Char, int Width);

// A receipt or report line: the name on the left, the
// amount on the right. A long name gives way to the amount.
QString PadBetween(QString Left, const QString& Right, int Width, QChar PadChar);

bool IsDigit(QChar Char); // 0 to 9, and not those of other scripts
bool IsDigitsOnly(const QString& Text);

// What a user typed to search for: 0 words without a digit, 1 a code of digits only, 2 a mixture or nothing.
int ClassifyDigits(const QString& Text);

// Shortens a list so that a message can hold it, and adds how many more lines there are.
QStringList FirstFew(const QStringList& Lines, qsizetype Shown = 10);

// Is there a letter from А to я? Then the Bulgarian names are searched, not the Latin ones.
bool ContainsCyrillic(const QString& Text);

// The place, counted from 1, of the last Char of the text;
// of the one before it with N = 1, and so on. 0 for none.
int BackPosChar(QChar Char, const QString& Text, int N);

// A text in the MIK alphabet as orders and old files hold it. Only letters are known, and letters that stand
// in Windows-1251 already stay; FromMik converts everything that the alphabet has.
QString MikToWin1251(QByteArrayView Text);

// What the article window puts in the other name when it is asked to fill it: the name as it stands, for the
// user to respell. A pharmacy follows the spelling of the maker, which no table of letters gives.
inline QString TransToEnglish(const QString& Text)
{
    return Text;
}
inline QString TransToBul(const QString& Text)
{
    return Text;
}
