#pragma once

#include <QString>

// The path of a file in this checkout, and of one in its build folder.
QString SourcePath(const QString& Name);
QString BuildPath(const QString& Name);

// What QT_QPA_PLATFORM has to be for the smallest screen that a pharmacy may have.
QByteArray SmallestScreen();
