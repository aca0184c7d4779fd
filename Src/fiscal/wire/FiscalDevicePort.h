#pragma once

#include "Platform/serial/SerialPort.h"

#include <functional>

// The one serial port of the workstation's fiscal device. It is made from the settings when first needed and
// lives for one exchange; while a receipt prints it may be kept open from one exchange to the next.
TSerialPort& GetFDComPort();
void ReleaseFDComPort();
void KeepFDComPortOpen(bool Keep);

// How the port is made; a test puts a device of its own behind it.
using TFDComPortMaker = std::function<std::unique_ptr<TSerialPort>(const QString& Name, int BaudRate)>;
TFDComPortMaker& FDComPortMaker();

// Opens the port, runs the exchange on it and releases it. Gives back what went wrong with the port, else an
// empty text. A second exchange inside the first is refused: a timer may ask for one while the program waits.
QString UseFDComPort(const std::function<void(TSerialPort& Port)>& Exchange);

inline constexpr char NoConnectionText[] = "Грешка при свързването с фиск. устройство!";
inline constexpr char NoAnswerText[] = "Грешка при получаването на данни от фиск. устройство!";
inline constexpr char RejectedText[] = "Невалиден формат на командата към фиск. устройство! (NAK)";
