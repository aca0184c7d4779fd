#pragma once

#include <QStringList>

// Hands labels to a companion program that prints them: a file beside this program with a line for each
// label, its fields parted by "[;]", in Windows-1251.
void PrintByTool(const QString& Tool, const QString& FileName, const QList<QStringList>& Labels);

QString LabelToolFolder(const QString& Tool);
bool HasLabelTool(const QString& Tool);
QString FindLabelTool(const QString& Tool); // its program; raises EError when it isn't installed
