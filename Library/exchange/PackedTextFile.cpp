#include "Library/exchange/PackedTextFile.h"

#include "Library/exchange/FilePacks.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"

#include <QFileInfo>

QStringList LoadPackedTextFile(const QString& PackName, bool DeleteAfterLoad)
{
    const QFileInfo Pack(PackName);
    const QString Target = Pack.path() + "/" + Pack.completeBaseName() + ".xml";
    UnpackSingleFile(PackName, Target);
    const QByteArray Bytes = ReadFile(Target);
    if (DeleteAfterLoad)
        QFile::remove(Target);
    QStringList Lines = (Bytes.isValidUtf8() ? QString(Bytes) : FromWin1251(Bytes)).remove('\r').split('\n');
    if (Lines.last().isEmpty())
        Lines.removeLast();
    return Lines;
}
