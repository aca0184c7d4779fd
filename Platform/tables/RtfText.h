#pragma once

#include <QByteArray>

class QString;
class QTextDocument;

// Formatted text for word processors, which Qt reads and doesn't write.

QByteArray RtfText(const QString& Text); // as it stands inside such a file

QByteArray ToRtf(const QTextDocument& Document); // with the colours and the weight of its letters
