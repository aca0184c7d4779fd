#include "Tests/Folders.h"

#include <QDir>

QString SourcePath(const QString& Name)
{
    return TAVORIN_SOURCE_DIR "/" + Name;
}

QString BuildPath(const QString& Name)
{
    return TAVORIN_BUILD_DIR "/" + Name;
}

// Qt knows only Latin letters there, and this checkout may lie in a folder with others.
QByteArray SmallestScreen()
{
    return "offscreen:configfile=" + QDir().relativeFilePath(SourcePath("Tests/Shots/screen.json")).toUtf8();
}
