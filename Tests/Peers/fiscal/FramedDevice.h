#pragma once

#include "Tests/Peers/fiscal/SimulatedDevice.h"

// What Datecs, Eltrade, Daisy and Datecs X devices have in common: frames with a length, a number and a sum.
// A frame that makes no sense gets a NAK. A frame with the number of the one before gets the same reply
// again, and the command is not executed a second time.
class TFramedDevice : public TSimulatedDevice {
public:
    QByteArray Receive(const QByteArray& Bytes) override;

protected:
    TFramedDevice(int NumberSize, int StatusSize) : FNumberSize(NumberSize), FStatusSize(StatusSize) {}

    // The bit of the status that says why a command is refused.
    struct TRefusal {
        int Byte;
        int Bit;
    };
    static constexpr TRefusal BadSyntax{0, 0};
    static constexpr TRefusal UnknownCommand{0, 1};
    static constexpr TRefusal WrongMode{1, 1};
    static constexpr TRefusal WrongPassword{1, 6}; // Daisy's; it doesn't count as a general error

    // The data of the reply. Throws a TRefusal.
    virtual QString Execute(int Cmd, const QString& Text) = 0;

    // What a refused command gets for data.
    virtual QString RefusalData() const { return {}; }

    static void Require(bool Allowed, TRefusal Refusal = WrongMode)
    {
        if (!Allowed)
            throw Refusal;
    }

    // The parts of a command's text that the pattern catches; the whole text must match.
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
