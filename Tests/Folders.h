#pragma once

#include <QString>

// The path of a file in this checkout, and of one in its build folder.
QString SourcePath(const QString& Name);
QString BuildPath(const QString& Name);
