#include "Library/exchange/ZlibStreams.h"

#include "Platform/files/Files.h"

#include <QScopeGuard>
#include <QtEndian>

#include <zlib.h>

#include <limits>

namespace {

constexpr int ChunkSize = 64 * 1024;

void Feed(z_stream& Stream, QByteArray& Chunk)
{
    Stream.next_in = reinterpret_cast<Bytef*>(Chunk.data());
    Stream.avail_in = static_cast<uInt>(Chunk.size());
}

// One step of packing or unpacking, into a fresh chunk.
template <typename TStep>
int Run(z_stream& Stream, QByteArray& Chunk, TStep Step)
{
    Chunk.resize(ChunkSize);
    Stream.next_out = reinterpret_cast<Bytef*>(Chunk.data());
    Stream.avail_out = ChunkSize;
    const int State = Step();
    Chunk.resize(ChunkSize - static_cast<int>(Stream.avail_out));
    return State;
}

} // namespace

void WriteInt32(QIODevice& Target, qint64 Value)
{
    if (Value > std::numeric_limits<qint32>::max())
        throw EError("Данни над 2 GB не могат да бъдат компресирани.");
    QByteArray Bytes(4, '\0');
    qToLittleEndian(static_cast<qint32>(Value), Bytes.data());
    WriteAll(Target, Bytes);
}

qint32 ReadInt32(QIODevice& Source)
{
    return qFromLittleEndian<qint32>(ReadExactly(Source, 4).constData());
}

QByteArray ReadExactly(QIODevice& Source, qint64 Size)
{
    if (Size < 0 || Size > Source.bytesAvailable())
        throw EPackedData();
    const QByteArray Bytes = Source.read(Size);
    if (Bytes.size() != Size)
        throw EPackedData();
    return Bytes;
}

void Deflate(QIODevice& Source, qint64 Size, QIODevice& Target, TCompressionLevel Level)
{
    z_stream Stream{};
    if (deflateInit(&Stream, static_cast<int>(Level)) != Z_OK)
        throw std::bad_alloc();
    const auto End = qScopeGuard([&] { deflateEnd(&Stream); });
    QByteArray In, Out;
    for (int State = Z_OK; State != Z_STREAM_END;) {
        if (Stream.avail_in == 0 && Size > 0) {
            In = ReadExactly(Source, qMin<qint64>(Size, ChunkSize));
            Size -= In.size();
            Feed(Stream, In);
        }
        State = Run(Stream, Out, [&] { return deflate(&Stream, Size > 0 ? Z_NO_FLUSH : Z_FINISH); });
        WriteAll(Target, Out);
    }
}

void Inflate(QIODevice& Source, QIODevice& Target, qint64 Size)
{
    constexpr qint64 Megabyte = 1024 * 1024, Largest = 128; // a few bytes from outside can ask for any size
    if (Size > Largest * Megabyte)
        throw EError(
            QString("Компресираните данни са над %1 MB и няма да бъдат разархивирани.").arg(Largest));
    z_stream Stream{};
    if (inflateInit(&Stream) != Z_OK)
        throw std::bad_alloc();
    const auto End = qScopeGuard([&] { inflateEnd(&Stream); });
    QByteArray In, Out;
    for (int State = Z_OK; State != Z_STREAM_END;) {
        if (Stream.avail_in == 0) {
            In = Source.read(ChunkSize);
            Feed(Stream, In);
        }
        State = Run(Stream, Out, [&] { return inflate(&Stream, Z_NO_FLUSH); });
        Size -= Out.size();
        if ((State != Z_OK && State != Z_STREAM_END) || Size < 0)
            throw EPackedData();
        WriteAll(Target, Out);
    }
    if (Size != 0 || !Source.seek(Source.pos() - Stream.avail_in))
        throw EPackedData();
}
