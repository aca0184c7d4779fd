#pragma once

#include <QByteArray>

class TSerialPort;

// Waits until the device is ready, writes the frame and reads the reply, or as
// much of it as comes in time. A device that doesn't get ready raises EError
// with what it lacks; one without paper gets some minutes for a new roll.
QByteArray ExchangeTremolFrame(TSerialPort& Port, const QByteArray& Frame);

// The device could not read the frame.
bool IsTremolRejection(const QByteArray& Reply);
