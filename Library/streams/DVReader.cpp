#include "Library/streams/DVReader.h"

TDVReader::TDVReader(QIODevice* Stream) : FStream(Stream)
{
    Check(Stream, "Parameter is not assigned");
}

QByteArray TDVReader::Read(qint64 Count)
{
    // Reads in pieces, so that a false length takes no more memory than the stream has bytes.
    constexpr qint64 Piece = 1 << 20;
    QByteArray Result;
    while (Result.size() < Count) {
        const QByteArray Next = FStream->read(std::min(Count - Result.size(), Piece));
        if (Next.isEmpty())
            throw EInvalidValue();
        Result += Next;
    }
    return Result;
}

QByteArray TDVReader::ReadStr()
{
    return Read(ReadValue());
}
uchar TDVReader::ReadValue()
{
    return static_cast<uchar>(Read(1)[0]);
}

uchar TDVReader::PeekValue() const
{
    char Tag = 0;
    if (FStream->peek(&Tag, 1) != 1)
        throw EInvalidValue();
    return static_cast<uchar>(Tag);
}
