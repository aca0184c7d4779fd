#pragma once

#include "Platform/settings/Secret.h"

#include <QByteArray>

// How passwords are kept in the database: not readable at a glance, but no secret either. Other programs
// write and read the same form. The same text looks different each time. Raises for a text that would come
// back as another one.
QByteArray ScrambleText(const QString& Text);
void CheckPasswordCanBeKept(const QString& Text);

// Null for bytes that hold no scrambled text, such as none at all.
QString UnscrambleText(const QByteArray& Bytes);

// Scrambles a password that stands among texts, with a mark
// in front. One without the mark was stored in the clear.
QString SecretToText(const TSecret& Secret);
TSecret TextToSecret(const QString& Text);
