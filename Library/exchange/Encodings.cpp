#include "Library/exchange/Encodings.h"

#include "Platform/values/Errors.h"

#include <QIODevice>

#include <algorithm>
#include <cctype>

QByteArray HashStreamHex(QIODevice& Stream, QCryptographicHash::Algorithm Algorithm)
{
    QCryptographicHash Hash(Algorithm);
    return Hash.addData(&Stream) ? Hash.result().toHex() : QByteArray();
}

QByteArray HashStringHex(const QByteArray& Bytes, QCryptographicHash::Algorithm Algorithm)
{
    return QCryptographicHash::hash(Bytes, Algorithm).toHex();
}

QByteArray SHA1Hex(const QByteArray& Bytes)
{
    return HashStringHex(Bytes, QCryptographicHash::Sha1);
}

QByteArray MD5Hex(const QByteArray& Bytes)
{
    return HashStringHex(Bytes, QCryptographicHash::Md5).toUpper();
}

QByteArray BytesToHex(const QByteArray& Bytes)
{
    return Bytes.toHex().toUpper();
}

QByteArray HexToBytes(const QByteArray& Hex)
{
    const QByteArray Pairs = Hex.left(Hex.size() & ~1);
    if (!std::ranges::all_of(Pairs, [](uchar Digit) { return std::isxdigit(Digit); }))
        throw EConvertError("Текстът съдържа знаци, които не са шестнадесетични цифри.");
    const QByteArray Bytes = QByteArray::fromHex(Pairs);
    return Pairs.size() == Hex.size() ? Bytes : Bytes + '\0';
}

QByteArray TextToUTF8Bytes(const QString& Text)
{
    return Text.toUtf8();
}

QByteArray BytesToBase64(const QByteArray& Bytes)
{
    constexpr int LineLength = 76;
    const QByteArray Line = Bytes.toBase64();
    QByteArray Result;
    for (qsizetype Start = 0; Start < Line.size(); Start += LineLength) {
        const QByteArray Part = Line.mid(Start, LineLength);
        Result += Part;
        if (Part.size() == LineLength)
            Result += "\r\n";
    }
    return Result;
}

QByteArray Base64EncodeText(const QByteArray& Bytes)
{
    return Bytes.toBase64();
}

QByteArray Base64DecodeText(const QByteArray& Base64)
{
    if (Base64.size() % 4 != 0)
        return {};
    return QByteArray::fromBase64(Base64, QByteArray::AbortOnBase64DecodingErrors);
}
