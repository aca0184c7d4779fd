#pragma once

#include <QVariant>

#include <optional>

// The order server's own implementation of its protocol. A message is a class name with named values. Each
// class has its properties in a fixed order, and every value can be written in just one way.
struct TWireMessage {
    QByteArray Class;
    QVariantMap Values; // numbers, booleans, texts, QStringList for lines; deliveries are a list of maps

    QVariant operator[](const char* Name) const { return Values.value(Name); }
};

QByteArray WriteMessage(const TWireMessage& Message);

// Null when the bytes aren't exactly those that the program must write for this message.
std::optional<TWireMessage> ReadMessage(const QByteArray& Bytes);
