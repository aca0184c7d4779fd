#pragma once

#include "Platform/values/Errors.h"
#include "Src/fiscal/devices/FiscalPrinter.h"
#include "Src/fiscal/wire/FiscalLink.h"
#include "Src/fiscal/wire/ReplyFields.h"

struct TFiscalCommand {
    int Code;
    QString Text = {};
    int ExtraWait = 0;      // so many more pauses for a device that says it is busy
    QString Password = {};  // the second field of the text; no log shows it
    bool IsQuery = false;   // changes nothing on the device: may be asked again
    bool IsPatient = false; // a query that is asked again when the device stays silent
    bool IsOnce = false; // nothing on paper would show that it was done twice: isn't sent again when damaged
};

// The device understood a command and refuses it, in its own words.
class EFiscalRefusal : public EError {
public:
    using EError::EError;
};

// A device that speaks in frames (FiscalFrame.h): one command, one reply, the same sequence number in both.
// When it stays busy, or its reply arrives damaged, it gets the frame again under the same number; then it
// repeats its reply instead of acting twice. As numbers start anew with the program, the very first frame may
// be taken for such a repeated one: it only asks for the time, and nobody needs the answer.
class TFramedFiscalPrinter : public TFiscalPrinter {
protected:
    struct TSpeech {
        TFiscalFrame Frame;
        char Separator;
        std::span<const TStatusFault> Faults;
        bool IsLogged;
    };
    explicit TFramedFiscalPrinter(const TSpeech& Speech) : FSpeech(Speech) {}

    // Sends the command, judges the status and lets the reader take what it wants from the reply.
    using TReplyReader = std::function<void(const TReplyFields& Reply)>;
    TFiscalResult Execute(const TFiscalCommand& Command, const TReplyReader& Read = {});

    // Goes by the status, which is sound also when the device
    // complains of something and its data don't count.
    bool TellsClosed(const TFiscalResult& Answer, const TTransactionStatus& Transaction) const override;

    virtual TFiscalLinkTimes Times() const { return {}; }

private:
    TFiscalExchange ExecuteCommand(const TFiscalCommand& Command, QString& ErrorText);
    void Log(const TFiscalCommand& Command, const TFiscalExchange& Exchange) const;

    const TSpeech FSpeech;
    int FSequence = 0x20;
    bool FIsInStep = false; // the device knows the numbers of this run
};
