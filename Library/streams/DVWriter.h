#pragma once

#include "Platform/values/Currency.h"

#include <QBuffer>
#include <QDateTime>
#include <QVariant>

// Puts typed values on a stream, one after another; TDVReader takes them off in the same order. The stream
// belongs to the caller. Texts are kept in Windows-1251.
class TDVWriter {
public:
    explicit TDVWriter(QIODevice* Stream);
    virtual ~TDVWriter() = default;
    Q_DISABLE_COPY(TDVWriter)

    virtual void Write(QByteArrayView Bytes);
    virtual void WriteStr(QByteArrayView Text) = 0; // a length byte and the text, cut to 255 bytes
    virtual void WriteValue(uchar Tag);
    virtual void WriteBoolean(bool Value) = 0;
    virtual void WriteChar(QChar Value);
    virtual void WriteFloat(double Value) = 0;
    virtual void WriteSingle(float Value) = 0;
    virtual void WriteCurrency(Currency Value) = 0;
    virtual void WriteDate(QDate Date, QTime Time) = 0; // an invalid date is kept as "none"
    virtual void WriteIdent(const QString& Name) = 0;
    virtual void WriteInteger(int Value) = 0;
    virtual void WriteInt64(qint64 Value) = 0;
    virtual void WriteVariant(const QVariant& Value) = 0;
    virtual void WriteString(const QString& Text) = 0;
    virtual void WriteWideString(const QString& Text) = 0;
    virtual void WriteStringStream(const QBuffer& Text) = 0; // its whole content, byte by byte
    virtual void WriteBinary(QByteArrayView Bytes) = 0;

    void WriteDate(QDate Value) { WriteDate(Value, QTime(0, 0)); }
    void WriteDate(const QDateTime& Value) { WriteDate(Value.date(), Value.time()); }

private:
    QIODevice* FStream;
};
