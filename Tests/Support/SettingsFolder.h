#pragma once

#include "Platform/forms/Guard.h"
#include "Platform/values/Errors.h"

#include <QStringList>
#include <QTemporaryDir>

// Gives a test empty settings, and keeps the messages that the user gets meanwhile.
class TSettingsFolder {
public:
    TSettingsFolder();
    ~TSettingsFolder();

    QString Path(const QString& FileName) const { return FFolder.filePath(FileName); }
    QByteArray Read(const QString& FileName) const;
    void Write(const QString& FileName, const QByteArray& Content) const;

    QStringList Told;

private:
    QTemporaryDir FFolder;
    const QByteArray FSettings = qgetenv("TAVORIN_SETTINGS"), FData = qgetenv("XDG_DATA_HOME");
    const std::function<void(const EError& Error)> FShowFailure = ShowFailure;
};
