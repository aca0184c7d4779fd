#pragma once

#include <QStringList>

// Separators and Delimiters are sets: each of their characters separates.

// The text before the first Char and the text behind it.
// Without Char the answer is false and all is on the right.
bool SplitAtChar(const QString& Text, QChar Char, QString& Left, QString& Right);

// Fields of a device answer or of a stored list. A separator at the very end adds no empty field.
QStringList SplitBySeparators(const QString& Text, const QString& Separators, bool KeepEmpty);

// Fields of a file line that may stand in double quotes and then hold delimiters, and quotes written twice. A
// delimiter at the very end adds no empty field.
QStringList SplitQuotedTextToList(const QString& Text, const QString& Delimiters);
void SplitQuotedText(const QString& Text, QStringList& List, const QString& Delimiters, bool ClearFirst);

// The way back: items with a double quote in them are quoted.
QString JoinQuotedText(QStringList List, const QString& Delimiter);
