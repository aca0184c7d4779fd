#include "Library/streams/DVWriter.h"

#include "Platform/values/Errors.h"

TDVWriter::TDVWriter(QIODevice* Stream) : FStream(Stream)
{
    Check(Stream, "Parameter is not assigned");
}

void TDVWriter::Write(QByteArrayView Bytes)
{
    if (FStream->write(Bytes.data(), Bytes.size()) != Bytes.size())
        throw EError("Данните не могат да бъдат записани: " + FStream->errorString());
}

void TDVWriter::WriteValue(uchar Tag)
{
    Write(QByteArrayView(&Tag, 1));
}
void TDVWriter::WriteChar(QChar Value)
{
    WriteString(Value);
}
