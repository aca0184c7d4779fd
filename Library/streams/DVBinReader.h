#pragma once

#include "Library/streams/DVReader.h"

// Reads what TDVBinWriter wrote.
class TDVBinReader : public TDVReader {
public:
    using TDVReader::TDVReader;

    bool ReadBoolean() override;
    QChar ReadChar() override;
    double ReadFloat() override;
    float ReadSingle() override;
    Currency ReadCurrency() override;
    QDateTime ReadDate() override;
    QString ReadIdent() override;
    int ReadInteger() override;
    qint64 ReadInt64() override;
    QVariant ReadVariant() override;
    QString ReadString() override;
    QString ReadWideString() override;
    std::unique_ptr<QBuffer> ReadStringStream() override;
    QByteArray ReadBinary() override;

private:
    template <typename T>
    T ReadNumber();
    int ReadIntegerOf(uchar Tag);
    QByteArray ReadText();
};
