#pragma once

#include <QByteArray>

#include <array>

// The control bytes that the Datecs, Eltrade, Daisy and Datecs X devices share.
enum TControlByte : char { SOH = 0x01, ETX = 0x03, EOT = 0x04, ENQ = 0x05, NAK = 0x15, SYN = 0x16 };

// A reply as it arrived, its checksum, length and layout found right.
struct TFiscalDeviceResponse {
    int Seq = 0;
    int Cmd = 0;
    QByteArray Data;
    std::array<quint8, 8> Status{};
};

// The frames of those devices. Both ways a frame starts with its length, sequence number and command and ends
// with a checksum:
//
//     SOH LEN SEQ CMD data ENQ sum ETX
//     SOH LEN SEQ CMD data EOT status ENQ sum ETX
//
// The X series writes lengths and commands as four characters, the others as one byte.
class TFiscalFrame {
public:
    explicit constexpr TFiscalFrame(int NumberSize) : FNumberSize(NumberSize) {}

    // Data that the length can't express raises EError.
    QByteArray Build(int Seq, int Cmd, const QByteArray& Data) const;

    // Takes the first reply from the bytes that have arrived, and whatever stands before it.
    enum TOutcome { Incomplete, Damaged, Whole };
    TOutcome Take(QByteArray& Arrived, TFiscalDeviceResponse& Response) const;

private:
    QByteArray Number(int Value) const;
    int NumberAt(const QByteArray& Bytes, qsizetype At) const;
    bool Parse(const QByteArray& Body, TFiscalDeviceResponse& Response) const;

    const int FNumberSize;
};

// The sum of the bytes as four characters, a nibble each.
QByteArray FrameChecksum(const QByteArray& Body);
