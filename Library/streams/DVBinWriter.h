#pragma once

#include "Library/streams/DVWriter.h"

// The program's own file format: a tag byte (DVTags.h) and a little-endian
// payload for each value, nothing else. Recovery files of open documents,
// orders and blank templates are kept in it, so its bytes must not change.
class TDVBinWriter : public TDVWriter {
public:
    using TDVWriter::TDVWriter;
    using TDVWriter::WriteDate;

    void WriteStr(QByteArrayView Text) override;
    void WriteBoolean(bool Value) override;
    void WriteFloat(double Value) override;
    void WriteSingle(float Value) override;
    void WriteCurrency(Currency Value) override;
    void WriteDate(QDate Date, QTime Time) override;
    void WriteIdent(const QString& Name) override;
    void WriteInteger(int Value) override;
    void WriteInt64(qint64 Value) override;
    void WriteVariant(const QVariant& Value) override;
    void WriteString(const QString& Text) override;
    void WriteWideString(const QString& Text) override;
    void WriteStringStream(const QBuffer& Text) override;
    void WriteBinary(QByteArrayView Bytes) override;

private:
    template <typename T>
    void WriteNumber(T Value);
    void WriteText(QByteArrayView Bytes);
};
