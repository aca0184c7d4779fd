#pragma once

#include <QByteArrayView>
#include <QString>

#include <optional>

// Empty where the bytes are no UTF-8. Text in an eight-bit alphabet practically never is, as soon as it has
// letters beyond ASCII. A result shorter than the bytes shows that they really were UTF-8 and not just ASCII.
std::optional<QString> FromUtf8(QByteArrayView Bytes);
