#include "Src/core/database/CompressedBlob.h"

#include "Library/exchange/SizedPacking.h"
#include "Platform/values/CodePages.h"

#include <QBuffer>

static QByteArray Through(void (*Filter)(QIODevice&, QIODevice&), QByteArray Bytes)
{
    QBuffer Source(&Bytes), Target;
    Source.open(QIODevice::ReadOnly);
    Target.open(QIODevice::WriteOnly);
    Filter(Source, Target);
    return Target.data();
}

QByteArray CompressedBlob(const QString& Text)
{
    return Through(CompressStreamSized, ToWin1251(Text));
}

QString GetDecompressedBlobText(QByteArray Blob)
{
    return Blob.isEmpty() ? QString() : FromWin1251(Through(DecompressStreamSized, std::move(Blob)));
}
