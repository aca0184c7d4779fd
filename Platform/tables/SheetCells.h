#pragma once

#include "Platform/values/Errors.h"

#include <QStringList>

// What the readers of both formats share.

inline void DemandOfWorkbook(bool IsSound)
{
    if (!IsSound)
        throw EError("Файлът е повреден или не е таблица във формата, който сочи разширението му.");
}

inline QString CellNumberText(double Number)
{
    return QString::number(Number, 'g', 15);
}

inline bool IsEmptySheetRow(const QStringList& Row)
{
    return std::ranges::all_of(Row, [](const QString& Cell) { return Cell.trimmed().isEmpty(); });
}
