#pragma once

#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QBuffer>
#include <QDateTime>
#include <QVariant>

// The next value is not of the kind asked for, or the stream ends within it.
class EInvalidValue : public EError {
public:
    EInvalidValue() : EError("Incorrect value") {}
};

class EInvalidIdentified : public EError {
public:
    EInvalidIdentified() : EError("Incorrect identifier") {}
};

// Takes typed values off a stream in the order in which TDVWriter put them
// there. The stream belongs to the caller. Behind an error the rest of the
// stream has no meaning. A length that the stream doesn't hold is refused.
class TDVReader {
public:
    explicit TDVReader(QIODevice* Stream);
    virtual ~TDVReader() = default;
    Q_DISABLE_COPY(TDVReader)

    virtual QByteArray Read(qint64 Count);
    virtual QByteArray ReadStr();
    virtual uchar ReadValue();
    virtual bool ReadBoolean() = 0; // false for a value of another kind too
    virtual QChar ReadChar() = 0;
    // These four read a stored integer, too. A date is then so many whole days.
    virtual double ReadFloat() = 0;
    virtual float ReadSingle() = 0;
    virtual Currency ReadCurrency() = 0;
    virtual QDateTime ReadDate() = 0;
    virtual QString ReadIdent() = 0;
    virtual int ReadInteger() = 0;
    virtual qint64 ReadInt64() = 0;
    virtual QVariant ReadVariant() = 0; // a date without a time of day comes as QDate
    virtual QString ReadString() = 0;
    virtual QString ReadWideString() = 0;
    virtual std::unique_ptr<QBuffer> ReadStringStream() = 0;
    virtual QByteArray ReadBinary() = 0;

protected:
    uchar PeekValue() const;

private:
    QIODevice* FStream;
};
