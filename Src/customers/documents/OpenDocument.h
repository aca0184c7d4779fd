#pragma once

#include "Platform/values/Errors.h"

#include <QDesktopServices>
#include <QUrl>

// Shows a file in the program that the workstation has for its kind.
inline void OpenDocument(const QString& Path)
{
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(Path)))
        throw EError("На този компютър няма програма, която да отвори такъв файл.");
}
