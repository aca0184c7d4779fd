#pragma once

#include <QByteArray>
#include <QString>

// Sends bytes to a printer as they are, for printers that print text themselves. Without a name they go to
// the usual one. Raises when the system doesn't take them.
void PrintRaw(const QString& PrinterName, const QString& Title, const QByteArray& Bytes);
