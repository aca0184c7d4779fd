#pragma once

#include "Platform/values/Errors.h"

#include <QStringList>

// What the readers of both formats share.

inline void DemandOfWorkbook(bool IsSound)
{
    if (!IsSound)
        throw EError("Файлът е повреден или не е таблица във формата, който сочи разширението му.");
}

// A whole number gets as many digits as its format asks for: a code is no code without its zeros.
inline QString CellNumberText(double Number, qsizetype Digits = 0)
{
    const QString Text = QString::number(Number, 'g', 15);
    return std::ranges::all_of(Text, [](QChar Sign) { return Sign.isDigit(); })
               ? Text.rightJustified(Digits, '0')
               : Text;
}

inline bool IsEmptySheetRow(const QStringList& Row)
{
    return std::ranges::all_of(Row, [](const QString& Cell) { return Cell.trimmed().isEmpty(); });
}

inline void TrimSheet(QList<QStringList>& Rows)
{
    for (QStringList& Row : Rows)
        if (IsEmptySheetRow(Row))
            Row.clear();
    while (!Rows.isEmpty() && Rows.last().isEmpty())
        Rows.removeLast();
}
