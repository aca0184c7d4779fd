#include "Tests/Folders.h"

QString SourcePath(const QString& Name)
{
    return TAVORIN_SOURCE_DIR "/" + Name;
}

QString BuildPath(const QString& Name)
{
    return TAVORIN_BUILD_DIR "/" + Name;
}
