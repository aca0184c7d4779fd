#pragma once

#include <QByteArray>

#include <array>
#include <optional>

// The frames of the Tremol devices: STX LEN SEQ CMD data sum LF. A reply is such a frame, or an
// acknowledgement: ACK SEQ, the device's error code, the command's error code, sum LF.
struct TTremolFiscalDeviceResponse {
    bool IsAcknowledgement = false;
    std::array<quint8, 2> Errors{}; // of an acknowledgement
    QByteArray Data;                // of a frame
};

QByteArray BuildTremolFrame(int Cmd, const QByteArray& Data);

// The reply to that command, when it is whole and sound; nothing otherwise.
std::optional<TTremolFiscalDeviceResponse> ParseTremolReply(const QByteArray& Reply, int Cmd);

// How many bytes the reply has that begins so; 0 while that can't be told.
int TremolReplySize(const QByteArray& Arrived);
