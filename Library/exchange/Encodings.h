#pragma once

#include "Platform/values/CodePages.h"

#include <QByteArray>
#include <QCryptographicHash>
#include <QString>

class QIODevice;

// Digests, hexadecimal digits and base64 as the web services want them. All work on bytes: whoever has a text
// says in which alphabet it counts.

// MD5 or SHA-1 in lower-case digits; of a stream, what lies
// from its position to its end. Empty when it can't be read.
QByteArray HashStreamHex(QIODevice& Stream, QCryptographicHash::Algorithm Algorithm);
QByteArray HashStringHex(const QByteArray& Bytes, QCryptographicHash::Algorithm Algorithm);
QByteArray SHA1Hex(const QByteArray& Bytes);
QByteArray MD5Hex(const QByteArray& Bytes); // in upper case

QByteArray BytesToHex(const QByteArray& Bytes); // in upper case
QByteArray HexToBytes(const QByteArray& Hex); // an odd last digit gives a byte 0; raises on other characters

inline constexpr auto& TextToBytes = ToWin1251;
inline constexpr auto& BytesToText = FromWin1251;
QByteArray TextToUTF8Bytes(const QString& Text);

// Each line of the result has 76 characters. QByteArray::fromBase64 reads it back.
QByteArray BytesToBase64(const QByteArray& Bytes);
inline constexpr auto& BytesToBase64Text = BytesToBase64;

// The result is one line. Decoding gives nothing when the text is anything but whole, clean base64.
QByteArray Base64EncodeText(const QByteArray& Bytes);
QByteArray Base64DecodeText(const QByteArray& Base64);
