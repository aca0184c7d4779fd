#pragma once

#include "Tests/Peers/fiscal/SimulatedDevice.h"

// What the devices of Datecs, Datecs X, Eltrade and Daisy have in common: frames with a length, a number and
// a checksum. A damaged frame gets a NAK. When a frame has the number of the last one, the device repeats its
// reply and doesn't execute the command again.
class TFramedDevice : public TSimulatedDevice {
public:
    QByteArray Receive(const QByteArray& Bytes) override;

protected:
    TFramedDevice(int NumberSize, int StatusSize) : FNumberSize(NumberSize), FStatusSize(StatusSize) {}

    // Thrown when a command is refused. It names the bit of the status that says why.
    struct TRefusal {
        int Byte;
        int Bit;
    };
    static constexpr TRefusal BadSyntax{0, 0};
    static constexpr TRefusal UnknownCommand{0, 1};
    static constexpr TRefusal WrongMode{1, 1};
    static constexpr TRefusal WrongPassword{1, 6}; // of Daisy devices; it doesn't count as a general error

    // Executes a command and answers the data of the reply. Throws a TRefusal.
    virtual QString Execute(int Cmd, const QString& Text) = 0;

    // The data of the reply to a refused command.
    virtual QString RefusalData() const { return {}; }

    static void Require(bool Allowed, TRefusal Refusal = WrongMode)
    {
        if (!Allowed)
            throw Refusal;
    }

    // Answers the parts of a command's text that the pattern captures. The whole text must match.
    static QStringList Take(const QString& Pattern, const QString& Text);

private:
    int Number(const QByteArray& Bytes) const;
    QByteArray Number(int Value) const;
    QByteArray Reply(char Seq, int Cmd, const QString& Text);

    const int FNumberSize;
    const int FStatusSize;
    QByteArray FArrived;
    QByteArray FLastReply;
    int FLastSeq = -1;
};
