#include "Src/fiscal/wire/FiscalLink.h"

#include "Src/fiscal/wire/FiscalDevicePort.h"

namespace {

constexpr int BusyPauses = 110;

} // namespace

TFiscalExchange ExchangeFrame(TSerialPort& Port, const TFiscalFrame& Layout, const QByteArray& Frame, int Seq,
                              TFiscalLinkTimes Times, int ExtraWait)
{
    TFiscalExchange Exchange;
    Port.Purge();
    Port.Write(Frame);
    const qint64 Start = Port.Now() + Port.WireTime(Frame.size());
    const qint64 BusyEnd = Start + (BusyPauses + ExtraWait) * Times.Pause;
    QByteArray Arrived;
    for (qint64 End = Start + Times.Silence; Port.Now() < End;) {
        const QByteArray Bytes = Port.Read(End - Port.Now());
        if (Bytes.isEmpty())
            continue;
        Exchange.Raw += Bytes;
        Arrived += Bytes;
        while (const auto Outcome = Layout.Take(Arrived, Exchange.Response)) {
            if (Outcome == TFiscalFrame::Whole && Exchange.Response.Seq == Seq)
                return {TFiscalExchange::Reply, Exchange.Response, Exchange.Raw};
            if (Outcome == TFiscalFrame::Damaged)
                return {TFiscalExchange::Damaged, {}, Exchange.Raw};
        }
        if (Arrived.endsWith(SYN))
            End = BusyEnd;
        else if (Arrived.endsWith(NAK))
            End = Port.Now() + Times.Pause;
        else
            End = qMin(Port.Now(), BusyEnd) + Times.Silence;
    }
    if (Arrived.endsWith(SYN))
        Exchange.Answer = TFiscalExchange::Busy;
    else if (Arrived.endsWith(NAK))
        Exchange.Answer = TFiscalExchange::Rejected;
    else if (!Arrived.isEmpty())
        Exchange.Answer = TFiscalExchange::Damaged;
    Exchange.Response = {};
    return Exchange;
}

QString ExchangeErrorText(const TFiscalExchange& Exchange)
{
    switch (Exchange.Answer) {
    case TFiscalExchange::Silent:
        return NoAnswerText;
    case TFiscalExchange::Busy:
        return "Твърде дълго време за обработка на данните от фиск. устройство! (SYN)";
    case TFiscalExchange::Rejected:
        return RejectedText;
    default:
        return FormatErrorText(Exchange.Response.Cmd);
    }
}

QString FormatErrorText(int Cmd)
{
    return QString("Невалиден формат на отговора от фиск. устройство! (%1)").arg(Cmd);
}
