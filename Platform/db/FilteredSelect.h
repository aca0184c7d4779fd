#pragma once

#include "Platform/data/RowFilter.h"

#include <QHash>

// Gives a SELECT fewer rows: it becomes a table of its own whose columns are compared, so that
// grouping, computed columns and conditions of its own stay as they are. Values travel as parameters, which
// are added to the others.
//
// OnlyFirst leaves the rows that come first (TRowCondition::First).
//
//     SELECT C1 AS "ID", C2 AS "NAME" FROM (SELECT ... ORDER BY NAME) AS R (C1, C2)
//     WHERE (C2 CONTAINING :FILTER_1)
QString FilteredSelect(const QString& Select, const TFieldDefs& Columns, const TRowFilter& Filter,
                       QHash<QString, QVariant>& Params, bool OnlyFirst = false);
