#pragma once

#include <QDateTime>

// What time is it, by an SNTP server (RFC 4330)? Invalid when no sound answer has come in time. It waits, and
// may be called on any thread.
QDateTime QueryTimeServer(const QString& Host, quint16 Port, int TimeoutMs);
