#pragma once

#include <QStringList>

// Scripts that come from outside run in a unit of work of ours.

// Whatever comments stand before the words, which are a regular expression: "COMMIT|ROLLBACK".
bool BeginsWith(const QString& Statement, const char* Words);

// Raises for statements that would end our unit of work or leave the database.
void CheckStatements(const QStringList& Statements);

bool IsSchemaChange(const QString& Statement);

// What is to be committed at once: each change of the schema alone, since the next statement may need it, and
// the data between them together. A block counts as a change: Database/remove-code.sql is one.
QList<QStringList> CommittedAtOnce(const QStringList& Statements);
