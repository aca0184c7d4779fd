#include "Library/exchange/SizedPacking.h"

#include "Library/exchange/ZlibStreams.h"
#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"

#include <QRegularExpression>
#include <QScopeGuard>

void CompressStreamSized(QIODevice& Source, QIODevice& Target)
{
    const qint64 Size = Source.size() - Source.pos();
    WriteInt32(Target, Size);
    Deflate(Source, Size, Target, TCompressionLevel::Best);
}

void DecompressStreamSized(QIODevice& Source, QIODevice& Target)
{
    Inflate(Source, Target, ReadInt32(Source));
}

QByteArray CompressString(const QString& Text)
{
    QBuffer Value, Packed;
    Value.open(QIODevice::ReadWrite);
    Packed.open(QIODevice::WriteOnly);
    TDVBinWriter(&Value).WriteString(Text);
    Value.seek(0);
    CompressStreamSized(Value, Packed);
    return Packed.data();
}

QString DecompressString(const QByteArray& Packed)
{
    QBuffer Source, Value;
    Source.setData(Packed);
    Source.open(QIODevice::ReadOnly);
    Value.open(QIODevice::ReadWrite);
    DecompressStreamSized(Source, Value);
    Value.seek(0);
    return TDVBinReader(&Value).ReadString();
}

void StringsToCompressedStream(QBuffer& Stream, const QStringList& Lines)
{
    const auto Rewind = qScopeGuard([&] { Stream.seek(0); });
    Stream.seek(0);
    Stream.buffer().clear();
    QString Text;
    for (const QString& Line : Lines)
        Text += Line + "\r\n";
    QBuffer Packed;
    Packed.setData(CompressString(Text));
    TDVBinWriter(&Stream).WriteStringStream(Packed);
}

QStringList CompressedStreamToStrings(QIODevice& Stream)
{
    static const QRegularExpression LineBreak("\r\n|\r|\n");
    Stream.seek(0);
    QStringList Lines = DecompressString(TDVBinReader(&Stream).ReadStringStream()->data()).split(LineBreak);
    if (Lines.last().isEmpty())
        Lines.removeLast();
    return Lines;
}
