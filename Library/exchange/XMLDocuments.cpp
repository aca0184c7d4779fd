#include "Library/exchange/XMLDocuments.h"

#include "Library/exchange/SizedPacking.h"
#include "Platform/files/Files.h"

#include <QBuffer>

TXMLDocument XMLLoadFromString(const QByteArray& Text)
{
    return TXMLDocument::FromBytes(Text);
}

TXMLDocument WSXMLLoadFromFile(const QString& FileName)
{
    return TXMLDocument::FromBytes(ReadFile(FileName));
}

TXMLDocument StringToXMLDocument(const QByteArray& Text)
{
    return TXMLDocument::FromText(QString::fromUtf8(Text));
}

QString XMLDocumentToString(const TXMLDocument& Document)
{
    return Document.ToText();
}

void XMLDocumentToStream(const TXMLDocument& Document, QIODevice& Stream)
{
    WriteAll(Stream, Document.ToBytes());
}

void XMLDocumentToCompressedStream(const TXMLDocument& Document, QIODevice& Stream)
{
    QByteArray Text = Document.ToBytes();
    QBuffer Source(&Text);
    Source.open(QIODevice::ReadOnly);
    CompressStreamSized(Source, Stream);
}

TXMLDocument CompressedStreamToXMLDocument(QIODevice& Stream)
{
    Stream.seek(0);
    QBuffer Text;
    Text.open(QIODevice::WriteOnly);
    DecompressStreamSized(Stream, Text);
    return StringToXMLDocument(Text.data());
}
