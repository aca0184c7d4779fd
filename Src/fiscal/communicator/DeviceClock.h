#pragma once

#include <QDateTime>

// The clock of the fiscal device. Both raise when it can't be read.
QDateTime GetFDDateTime();

// Leaves a clock alone that is at most a minute behind, and sets any other. A change of more than two hours,
// which may lock the device, is made only after the user has said yes twice.
void SyncFDDateTime();
