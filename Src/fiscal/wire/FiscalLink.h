#pragma once

#include "Src/fiscal/wire/FiscalFrame.h"

#include <QString>

class TSerialPort;

// What a device answered to a frame.
struct TFiscalExchange {
    enum TAnswer { Reply, Silent, Busy, Rejected, Damaged };
    TAnswer Answer = Silent;
    TFiscalDeviceResponse Response;
    QByteArray Raw; // all that arrived
};

// How many milliseconds a device may be silent, and how
// many may pass from one sign that it is busy to the next.
struct TFiscalLinkTimes {
    int Silence = 480;
    int Pause = 60;
};

// Writes the frame and waits for the reply that carries its sequence number; late replies to earlier frames
// are passed over. However the device behaves, this ends after some (110 + ExtraWait) pauses.
TFiscalExchange ExchangeFrame(TSerialPort& Port, const TFiscalFrame& Layout, const QByteArray& Frame, int Seq,
                              TFiscalLinkTimes Times, int ExtraWait);

// Why the exchange gave no reply, for the user.
QString ExchangeErrorText(const TFiscalExchange& Exchange);
QString FormatErrorText(int Cmd);
