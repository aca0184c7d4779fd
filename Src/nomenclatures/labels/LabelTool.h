#pragma once

#include <QStringList>

// Hands labels to a companion program that prints them. They stand in a file beside this program, in
// Windows-1251, with a line for each label and "[;]" between its fields.
void PrintByTool(const QString& Tool, const QString& FileName, const QList<QStringList>& Labels);

QString LabelToolFolder(const QString& Tool);
bool HasLabelTool(const QString& Tool);
// The path of the companion program; raises EError when it isn't installed.
QString FindLabelTool(const QString& Tool);
