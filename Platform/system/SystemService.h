#pragma once

#include <QString>

// Services of this computer, by name: those of Windows, or
// systemd's. Without the right to start or stop one nothing happens.

bool ServiceExists(const QString& Name);
bool IsServiceRunning(const QString& Name);

// They don't tell whether they succeeded: ask for it afterwards. Stopping takes a second, starting up to ten.
void StopServiceAndWait(const QString& Name);
void StartServiceAndWait(const QString& Name);

// The file of the service's program; empty when it isn't known.
QString GetServiceImagePath(const QString& Name);
