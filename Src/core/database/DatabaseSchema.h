#pragma once

#include <QStringList>

// What the connected database has, for features that work with older ones as well. Names are the database's
// own, in capitals.

bool TableExists(const QString& Table);
QStringList GetTableFieldNames(const QString& Table);                   // in their order
bool FieldExists(const QString& Table, const QString& Column);          // in any letter case
QString GetForeignKeyName(const QString& Table, const QString& Column); // empty when there is none

// Does the server remember its backups?
bool HasBackupHistoryTable();
