#include "Src/e-prescriptions/fund/LumethToolsExchange.h"

#include "Platform/values/CodePages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QtEndian>
#include <QThread>

namespace {

constexpr qint64 LengthBytes = 4;
constexpr qint64 PayloadPiece = 64 * 1024;
constexpr qint64 LargestReply = 64 * 1024 * 1024;

QString ToolServerHost()
{
    const QString Remote = GeneralOptions->NhifServicesServer().trimmed();
    if (GeneralOptions->NhifServicesUseRemoteServer() && !Remote.isEmpty())
        return Remote;
    const QString Database = AppOptions->DatabaseHostName().section('/', 0, 0).trimmed();
    return Database.isEmpty() ? "127.0.0.1" : Database;
}

QByteArray LengthPrefix(qint64 Length)
{
    QByteArray Bytes(LengthBytes, 0);
    qToBigEndian(quint32(Length), Bytes.data());
    return Bytes;
}

} // namespace

TLumethToolsExchange::TLumethToolsExchange(TLumethToolsRequest& Request, const std::function<void()>& Done)
    : FRequest(Request), FPayload(Request.PayloadFile())
{
    FEnded.setSingleShot(true);
    connect(&FEnded, &QTimer::timeout, this, Done);
    try {
        Start();
    } catch (const EError& Error) {
        End(Error.Message());
    }
}

void TLumethToolsExchange::Start()
{
    const QByteArray Command = FRequest.Command();
    if (!FPayload.fileName().isEmpty() && !FPayload.open(QFile::ReadOnly))
        throw EError("Файлът " + FPayload.fileName() + " не може да бъде отворен.");

    const QString Host = ToolServerHost();
    connect(&FSilence, &QTimer::timeout, this,
            [this, Host] { End("Сървърът за услугите на НЗОК (" + Host + ") не отговаря."); });
    connect(&FSocket, &QTcpSocket::errorOccurred, this, [this, Host] {
        End("Няма връзка със сървъра за услугите на НЗОК (" + Host + "): " + FSocket.errorString());
    });
    connect(&FSocket, &QTcpSocket::connected, this, [this, Command] {
        FSilence.start(GeneralOptions->NhifServicesReadTimeout() * GatewayTimes.Second);
        FRequest.IsAnswerLost = true; // until an answer comes
        FSocket.write(LengthPrefix(Command.size()) + Command);
        if (FPayload.isOpen())
            FSocket.write(LengthPrefix(FPayload.size()));
    });
    connect(&FSocket, &QTcpSocket::bytesWritten, this, &TLumethToolsExchange::SendPayload);
    connect(&FSocket, &QTcpSocket::readyRead, this, &TLumethToolsExchange::Receive);
    FSilence.start(GeneralOptions->NhifServicesTimeout() * GatewayTimes.Second);
    FSocket.connectToHost(Host, LumethToolsPort);
}

void TLumethToolsExchange::SendPayload()
{
    FSilence.start();
    if (FPayload.isOpen() && !FPayload.atEnd() && FSocket.bytesToWrite() < PayloadPiece)
        FSocket.write(FPayload.read(PayloadPiece));
}

void TLumethToolsExchange::Receive()
{
    FSilence.start();
    if (FSocket.bytesAvailable() < LengthBytes)
        return;
    const qint64 Length = qFromBigEndian<quint32>(FSocket.peek(LengthBytes).constData());
    if (Length > LargestReply)
        return End("Отговорът на сървъра за услугите на НЗОК не може да бъде прочетен.");
    if (FSocket.bytesAvailable() < LengthBytes + Length)
        return;
    FSocket.skip(LengthBytes);
    FRequest.IsAnswerLost = false;
    FRequest.TakeReply(FromWin1251(FSocket.read(Length)));
    End();
}

void TLumethToolsExchange::End(const QString& Error)
{
    if (!Error.isEmpty())
        FRequest.ErrorMessage = Error;
    GiveUp();
    FEnded.start(0);
}

void TLumethToolsExchange::GiveUp()
{
    FEnded.stop();
    FSilence.stop();
    FSocket.disconnect(this);
    FSocket.abort();
}

void RunLumethToolsRequest(const QString& Caption, TLumethToolsRequest& Request)
{
    bool IsDone = false;
    const TLumethToolsExchange Exchange(Request, [&] { IsDone = true; });
    try {
        TServiceWait Wait(Caption);
        while (!IsDone) {
            QThread::msleep(1);
            Wait.Pulse();
        }
    } catch (const EError& GivenUp) {
        Request.ErrorMessage = GivenUp.Message();
    }
}
