#pragma once

#include <QStringList>

// What the connected database has, for features that work with older ones as well. Names are the database's
// own, in capitals.

bool TableExists(const QString& Table);
bool ProcedureExists(const QString& Procedure);
QStringList GetTableFieldNames(const QString& Table);          // in their order
bool FieldExists(const QString& Table, const QString& Column); // in any letter case

// The characters that a column of text holds; 0 for any other. Asks once for each table.
int ColumnLength(const QString& Table, const QString& Column);
