#pragma once

#include <QDateTime>

// The clock of the fiscal device. Both raise when it can't be read.
QDateTime GetFDDateTime();

// Sets the device's clock, unless it is at most a minute behind. A change of more than two hours, which may
// lock the device, is made only after the user has said yes twice.
void SyncFDDateTime();
