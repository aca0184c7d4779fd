#pragma once

#include <QStringList>

QStringList ReadScript(const QString& FileName); // its statements

bool IsSchemaChange(const QString& Statement);

// Changes of the schema are committed one by one, since the next statement may need them; data between them
// together. Within a unit of work all stays with that.
void RunStatements(const QStringList& Statements);
