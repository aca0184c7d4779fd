#pragma once

#include <QString>

// Files of this checkout and of its build folder, by their paths in there.
QString SourcePath(const QString& Name);
QString BuildPath(const QString& Name);
