#include "Tests/Support/SettingsFolder.h"

#include <QFile>

TSettingsFolder::TSettingsFolder()
{
    qputenv("TAVORIN_SETTINGS", FFolder.path().toUtf8());
    qputenv("XDG_DATA_HOME", FFolder.path().toUtf8());
    ShowFailure = [this](const EError& Error) { Told += Error.Message(); };
}

TSettingsFolder::~TSettingsFolder()
{
    ShowFailure = FShowFailure;
    qputenv("TAVORIN_SETTINGS", FSettings);
    qputenv("XDG_DATA_HOME", FData);
}

QByteArray TSettingsFolder::Read(const QString& FileName) const
{
    QFile File(Path(FileName));
    return File.open(QFile::ReadOnly) ? File.readAll() : QByteArray();
}

void TSettingsFolder::Write(const QString& FileName, const QByteArray& Content) const
{
    QFile File(Path(FileName));
    if (!File.open(QFile::WriteOnly) || File.write(Content) != Content.size())
        qFatal("Can't write %s", qPrintable(File.fileName()));
}
