#pragma once

#include "Platform/values/Errors.h"

#include <QIODevice>

// What the packed layouts are made of: 32-bit little-endian numbers and zlib streams, each beginning where
// the one before ends.

enum class TCompressionLevel { None = 0, Fastest = 1, Default = -1, Best = 9 };

// Packed data that ends too early or isn't what it claims to be.
class EPackedData : public EError {
public:
    EPackedData() : EError("Компресираните данни са повредени или непълни.") {}
};

void WriteInt32(QIODevice& Target, qint64 Value); // raises when it doesn't fit

qint32 ReadInt32(QIODevice& Source);
QByteArray ReadExactly(QIODevice& Source, qint64 Size); // takes no more memory than the source can fill

// Packs the next Size bytes of the source.
void Deflate(QIODevice& Source, qint64 Size, QIODevice& Target, TCompressionLevel Level);

// Unpacks one zlib stream, which must hold Size bytes, and leaves the source right behind it.
void Inflate(QIODevice& Source, QIODevice& Target, qint64 Size);
