#pragma once

#include "Platform/files/Files.h"

#include <QProcess>
#include <QTemporaryDir>

// Packs a patch as the maker publishes it: an archive with a password, which holds its commands and a script.
inline QByteArray PackPatch(const QByteArray& Commands, const QByteArray& Sql = {},
                            const QByteArray& Attributes = {})
{
    const QTemporaryDir Folder;
    const auto Put = [&](const char* Name, const QByteArray& Content) {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) { WriteAll(File, Content); });
        return Folder.filePath(Name);
    };
    const QString Archive = Folder.filePath("patch.7z");
    QProcess::execute("7zz", {"a", "-bso0", "-bsp0", "-pQWENT804mk217#", Archive,
                              Put("descriptor.xml", "<patch " + Attributes + ">" + Commands + "</patch>"),
                              Put("script.sql", Sql)});
    return ReadFile(Archive);
}
