#include "Platform/system/TimeServer.h"

#include <QElapsedTimer>
#include <QRandomGenerator>
#include <QtEndian>
#include <QUdpSocket>

// Seconds since 1900, which start again from 0 in 2036, and their fraction.
static qint64 UnixMilliseconds(quint64 Stamp)
{
    constexpr qint64 From1900To1970 = 2208988800, Era = 1LL << 32;
    const auto Seconds = static_cast<qint64>(Stamp >> 32), Fraction = static_cast<qint64>(Stamp & 0xFFFFFFFF);
    return (Seconds + (Seconds < Era / 2 ? Era : 0) - From1900To1970) * 1000 + Fraction * 1000 / Era;
}

QDateTime QueryTimeServer(const QString& Host, quint16 Port, int TimeoutMs)
{
    constexpr int PacketSize = 48, EchoAt = 24, SentAt = 40;
    constexpr char ClientOfVersion4 = 0x23, ServerMode = 4, Unsynchronised = 3;

    QUdpSocket Socket;
    Socket.connectToHost(Host, Port);
    if (!Socket.waitForConnected(TimeoutMs))
        return {};
    QByteArray Request(PacketSize, 0);
    Request[0] = ClientOfVersion4;
    qToBigEndian(QRandomGenerator::global()->generate64(),
                 Request.data() + SentAt); // the answer must repeat it
    QElapsedTimer Journey;
    Journey.start();
    if (Socket.write(Request) != PacketSize || !Socket.waitForReadyRead(TimeoutMs))
        return {};

    const QByteArray Answer = Socket.read(PacketSize);
    if (Answer.size() != PacketSize || Answer.mid(EchoAt, 8) != Request.mid(SentAt, 8))
        return {};
    const auto Flags = static_cast<uchar>(Answer[0]);
    const auto Stamp = qFromBigEndian<quint64>(Answer.constData() + SentAt);
    const bool IsRefusal = Answer[1] == 0;
    if ((Flags & 7) != ServerMode || Flags >> 6 == Unsynchronised || IsRefusal || Stamp == 0)
        return {};
    return QDateTime::fromMSecsSinceEpoch(UnixMilliseconds(Stamp) + Journey.elapsed() / 2);
}
