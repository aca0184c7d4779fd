#pragma once

#include <QVariant>

#include <optional>

// The order server's own reading and writing of its protocol. A message is a class name with named values;
// each class has its properties in one order, and every value just one way to be written.
struct TWireMessage {
    QByteArray Class;
    QVariantMap Values; // numbers, truths, texts, and QStringList for lines; deliveries are a list of maps

    QVariant operator[](const char* Name) const { return Values.value(Name); }
};

QByteArray WriteMessage(const TWireMessage& Message);

// Nothing when the bytes aren't exactly what the program must write for that message.
std::optional<TWireMessage> ReadMessage(const QByteArray& Bytes);
