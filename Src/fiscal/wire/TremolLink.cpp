#include "Src/fiscal/wire/TremolLink.h"

#include "Platform/values/Errors.h"
#include "Src/fiscal/devices/FiscalPrinter.h"
#include "Src/fiscal/devices/TremolTexts.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Src/fiscal/wire/TremolFrame.h"

namespace {

// These are milliseconds.
constexpr int ReadinessWait = 60;
constexpr int PollPause = 50;
constexpr int ReplyWait = 10'000;
constexpr int RestWait = 500;

constexpr char BusyByte = 0x0E;
constexpr int Polls = 50;
constexpr int PollsWithoutPaper = 1500;

bool WaitReady(TSerialPort& Port, QString& Message)
{
    enum { Ready = 0x40, NoPaper = 0x42, NoPaperAndBusy = 0x43 };
    for (int Poll = 0, Limit = Polls; Poll <= Limit; ++Poll) {
        Port.Purge();
        Port.Write(QByteArray(1, 0x09));
        const QByteArray Answer = Port.Read(ReadinessWait);
        const auto State = static_cast<quint8>(Answer.isEmpty() ? 0 : Answer.back());
        if (State == Ready)
            return true;
        if (State == NoPaper || State == NoPaperAndBusy) {
            if (FiscalMessageHook())
                FiscalMessageHook()("Проверете хартията на фискалното устройство ...", {});
            Limit = PollsWithoutPaper;
        }
        const QString Text = TremolReadinessText(State);
        if (!Text.isEmpty())
            Message = Text;
        Port.Pause(PollPause);
    }
    return false;
}

QByteArray ReadReply(TSerialPort& Port)
{
    QByteArray Arrived;
    int Size = 0;
    for (qint64 End = Port.Now() + ReplyWait; Port.Now() < End;) {
        const bool IsFirst = Arrived.isEmpty();
        Arrived += Port.Read(End - Port.Now());
        // The answer to an earlier poll may come late, and a
        // device may say that it is busy before it answers.
        while (!Arrived.isEmpty() && (Arrived[0] >= '@' || Arrived[0] == BusyByte))
            Arrived.remove(0, 1);
        Size = TremolReplySize(Arrived);
        if (IsTremolRejection(Arrived) || (Size > 0 && Arrived.size() >= Size))
            break;
        if (IsFirst && !Arrived.isEmpty())
            End = qMin(End, Port.Now() + RestWait + Port.WireTime(256));
    }
    return Size > 0 ? Arrived.left(Size) : Arrived;
}

} // namespace

bool IsTremolRejection(const QByteArray& Reply)
{
    constexpr char Nak = 0x15;
    return Reply.startsWith(Nak);
}

QByteArray ExchangeTremolFrame(TSerialPort& Port, const QByteArray& Frame)
{
    QString Message = NoConnectionText;
    if (!WaitReady(Port, Message))
        throw EError(Message);
    Port.Purge();
    Port.Write(Frame);
    return ReadReply(Port);
}
