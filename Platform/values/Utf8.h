#pragma once

#include <QByteArrayView>
#include <QString>

#include <optional>

// None where the bytes are no UTF-8. Text in an eight-bit alphabet practically never is, as soon as it has
// letters beyond ASCII: the text is shorter than the bytes where it really is UTF-8 and not just ASCII.
std::optional<QString> FromUtf8(QByteArrayView Bytes);
