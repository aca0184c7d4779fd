#include "Src/fiscal/devices/FramedFiscalPrinter.h"

#include "Platform/values/CodePages.h"
#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Src/fiscal/wire/FiscalLogs.h"

#include <QRegularExpression>

namespace {

constexpr int MaxBusySends = 6;
constexpr int MaxDamagedReplies = 11;
constexpr int MaxQueries = 11;
constexpr int CloseReceiptCommand = 56;
constexpr int ReadClockCommand = 62;
constexpr TStatusBit FiscalReceiptOpen{2, 3};

QString WithoutPassword(const TFiscalCommand& Command)
{
    static const QRegularExpression Separator("[,\t]");
    QString Text = Command.Text;
    if (!Command.Password.isEmpty())
        Text.replace(Text.indexOf(Separator) + 1, Command.Password.size(), "*");
    return Text;
}

TFiscalStatus FirstSix(const std::array<quint8, 8>& Status)
{
    TFiscalStatus Result;
    std::copy_n(Status.begin(), Result.size(), Result.begin());
    return Result;
}

// A receipt that closed stays closed, whatever the device complains about besides.
bool HasClosedReceipt(const TFiscalDeviceResponse& Response)
{
    return Response.Cmd == CloseReceiptCommand && !StatusBit(Response.Status, FiscalReceiptOpen) &&
           !StatusBit(Response.Status, 1, 1);
}

// The bits that sum up errors of the command and of the fiscal memory, an open cover, sums that are too
// large, and a wrong mode. Whatever else the device complains about, the command was carried out.
bool IsRefused(const TFiscalDeviceResponse& Response)
{
    static constexpr TStatusBit Refusals[] = {{0, 5}, {4, 5}, {0, 6}, {1, 0}, {1, 1}};
    return std::ranges::any_of(Refusals, [&](TStatusBit Bit) { return StatusBit(Response.Status, Bit); });
}

} // namespace

TFiscalResult TFramedFiscalPrinter::Execute(const TFiscalCommand& Command, const TReplyReader& Read)
{
    TFiscalResult Result;
    TFiscalExchange Exchange;
    // The device may answer with a reply that it gave to
    // another command before this run, under the same number.
    for (int Asked = 0; Asked == 0 || (Command.IsQuery && Asked < MaxQueries); ++Asked) {
        Exchange = ExecuteCommand(Command, Result.ErrorText);
        const bool IsOther =
            Exchange.Answer == TFiscalExchange::Reply && Exchange.Response.Cmd != Command.Code;
        const bool IsLate = Exchange.Answer == TFiscalExchange::Silent && Command.IsPatient;
        if (!Result.ErrorText.isEmpty() || !(IsOther || IsLate))
            break;
    }
    if (!Result.ErrorText.isEmpty())
        return Result;
    const TFiscalDeviceResponse& Response = Exchange.Response;
    Result.Answered = Exchange.Answer == TFiscalExchange::Reply && Response.Cmd == Command.Code;
    if (!Result.Answered) {
        Result.ErrorText = ExchangeErrorText(Exchange);
        return Result;
    }
    Result.Status = FirstSix(Response.Status);
    const TStatusFault* Fault = FindFault(FSpeech.Faults, Response.Status);
    if (Fault && !HasClosedReceipt(Response) && !(Command.IsOnce && !IsRefused(Response))) {
        Result.ErrorText = Fault->Message;
        return Result;
    }
    if (Fault)
        Result.Complaint = Fault->Message;
    try {
        if (Read)
            Read(TReplyFields(FromWin1251(Response.Data), FSpeech.Separator));
        Result.Done = true;
    } catch (const EFiscalRefusal& Refusal) {
        Result.ErrorText = Refusal.Message();
    } catch (const EError& Error) {
        Result.ErrorText = FormatErrorText(Response.Cmd) + "\r\n" + Error.Message();
    }
    return Result;
}

bool TFramedFiscalPrinter::TellsClosed(const TFiscalResult& Answer,
                                       const TTransactionStatus& Transaction) const
{
    return Answer ? !Transaction.IsOpen : Answer.Answered && !StatusBit(Answer.Status, FiscalReceiptOpen);
}

TFiscalExchange TFramedFiscalPrinter::ExecuteCommand(const TFiscalCommand& Command, QString& ErrorText)
{
    if (!std::exchange(FIsInStep, true)) {
        const TFiscalExchange First = ExecuteCommand({.Code = ReadClockCommand}, ErrorText);
        FIsInStep = First.Answer == TFiscalExchange::Reply;
        if (!FIsInStep)
            return First;
    }
    FSequence = FSequence >= 0x7F ? 0x20 : FSequence + 1;
    const QByteArray Frame = FSpeech.Frame.Build(FSequence, Command.Code, DeviceBytes(Command.Text));
    TFiscalExchange Exchange;
    ErrorText = UseFDComPort([&](TSerialPort& Port) {
        int Busy = 0;
        int Damaged = 0;
        for (;;) {
            Exchange = ExchangeFrame(Port, FSpeech.Frame, Frame, FSequence, Times(), Command.ExtraWait);
            Log(Command, Exchange);
            Busy += Exchange.Answer == TFiscalExchange::Busy;
            Damaged += Exchange.Answer == TFiscalExchange::Damaged;
            const bool IsFinal = Exchange.Answer != TFiscalExchange::Busy &&
                                 (Exchange.Answer != TFiscalExchange::Damaged || Command.IsOnce);
            if (IsFinal || Busy == MaxBusySends || Damaged == MaxDamagedReplies)
                return;
            Port.Pause(Times().Pause);
        }
    });
    return Exchange;
}

void TFramedFiscalPrinter::Log(const TFiscalCommand& Command, const TFiscalExchange& Exchange) const
{
    if (!FSpeech.IsLogged || !FDOptions().N18LogFPCommandsExt)
        return;
    const QString Text = WithoutPassword(Command);
    LogFrameExchange({
        .SentRaw = FSpeech.Frame.Build(FSequence, Command.Code, DeviceBytes(Text)),
        .SentCommand = Command.Code,
        .SentText = Text,
        .ReceivedRaw = Exchange.Raw,
        .ReceivedCommand = Exchange.Response.Cmd,
        .ReceivedText = FromWin1251(Exchange.Response.Data),
        .Status = FirstSix(Exchange.Response.Status),
    });
}
