#pragma once

#include "Tests/Peers/fiscal/FramedDevice.h"

// How the devices of one maker differ: a Datecs printer or keypad register, an Eltrade or a Daisy device. A
// dialect tells what their commands must look like, and what the replies hold.
struct TDialect {
    int StornoCommand;
    int CancelCommand;
    const char* Opening;      // without a unique sale number in Eltrade's way
    const char* NamedOpening; // command 144, which only Eltrade has
    const char* StornoOpening;
    const char* PaymentCodes;
    const char* ClientData;
    int SumsFactor;
};

class TDatecsFamilyDevice : public TFramedDevice {
public:
    explicit TDatecsFamilyDevice(const TDialect& Dialect) : TFramedDevice(1, 6), FDialect(Dialect) {}

    static const TDialect Printer, KeyPad, Eltrade, Daisy;

protected:
    QString Execute(int Cmd, const QString& Text) override;

private:
    QString Open(int Cmd, const QString& Text);
    QString Sell(const QString& Text);
    QString Pay(const QString& Text);
    QString MoveCash(const QString& Text);
    QString Counters() const;

    const TDialect& FDialect;
};
