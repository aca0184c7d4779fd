#pragma once

#include <QByteArray>
#include <QStringList>

class QBuffer;
class QIODevice;

// Data packed behind its own size, as it lies in the database, in order files and in messages: a 32-bit count
// of the unpacked bytes, then one zlib stream.

// Packs the source from its position to its end, and writes to the target's position.
void CompressStreamSized(QIODevice& Source, QIODevice& Target);

// Appends to the target. Leaves the source right behind the packed data.
void DecompressStreamSized(QIODevice& Source, QIODevice& Target);

// A text in Windows-1251, written as a string value of the typed binary stream and packed as above.
QByteArray CompressString(const QString& Text);
QString DecompressString(const QByteArray& Packed);

// A list of lines, packed as a text that again is a string value. Writing empties the stream, reading begins
// at its start, and after writing it stands there.
void StringsToCompressedStream(QBuffer& Stream, const QStringList& Lines);
QStringList CompressedStreamToStrings(QIODevice& Stream);
