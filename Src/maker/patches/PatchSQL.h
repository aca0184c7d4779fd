#pragma once

#include <QStringList>

QStringList ReadScript(const QString& FileName); // its statements

// In units of their own (CommittedAtOnce); within a unit of work all stays with that.
void RunStatements(const QStringList& Statements);
