#include "Library/streams/DVWriter.h"

#include "Platform/files/Files.h"
#include "Platform/values/Errors.h"

TDVWriter::TDVWriter(QIODevice* Stream) : FStream(Stream)
{
    Check(Stream, "Parameter is not assigned");
}

void TDVWriter::Write(QByteArrayView Bytes)
{
    WriteAll(*FStream, Bytes);
}

void TDVWriter::WriteValue(uchar Tag)
{
    Write(QByteArrayView(&Tag, 1));
}
void TDVWriter::WriteChar(QChar Value)
{
    WriteString(Value);
}
