#include "Platform/values/Utf8.h"

#include <QStringDecoder>

std::optional<QString> FromUtf8(QByteArrayView Bytes)
{
    QStringDecoder Decoder(QStringDecoder::Utf8);
    const QString Text = Decoder(Bytes);
    return Decoder.hasError() ? std::nullopt : std::optional(Text);
}
