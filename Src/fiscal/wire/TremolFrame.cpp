#include "Src/fiscal/wire/TremolFrame.h"

#include "Platform/values/Errors.h"

#include <functional>
#include <numeric>

namespace {

constexpr char STX = 0x02;
constexpr char ACK = 0x06;
constexpr char LineFeed = 0x0A;
constexpr char Sequence = 0x20;
constexpr int TremolLengthBase = 0x20;
constexpr int HeadSize = 3; // length, sequence, command
constexpr int TailSize = 3; // checksum, line feed

QByteArray Checksum(const QByteArray& Body)
{
    const int Sum = static_cast<uchar>(std::accumulate(Body.begin(), Body.end(), '\0', std::bit_xor<char>()));
    return {QByteArray(1, static_cast<char>('0' + (Sum >> 4))) + static_cast<char>('0' + (Sum & 0xF))};
}

} // namespace

QByteArray BuildTremolFrame(int Cmd, const QByteArray& Data)
{
    const qsizetype Length = TremolLengthBase + HeadSize + Data.size();
    if (Length > 0xFF)
        throw EError("Текстът е твърде дълъг за фискалното устройство. Съкратете го.");
    const QByteArray Body =
        QByteArray(1, static_cast<char>(Length)) + Sequence + static_cast<char>(Cmd) + Data;
    return STX + Body + Checksum(Body) + LineFeed;
}

int TremolReplySize(const QByteArray& Arrived)
{
    if (Arrived.startsWith(ACK))
        return 1 + HeadSize + TailSize;
    if (Arrived.startsWith(STX) && Arrived.size() > 1)
        return 1 + qMax(HeadSize, static_cast<uchar>(Arrived[1]) - TremolLengthBase) + TailSize;
    return 0;
}

std::optional<TTremolFiscalDeviceResponse> ParseTremolReply(const QByteArray& Reply, int Cmd)
{
    if (Reply.size() < 1 + HeadSize + TailSize || Reply.size() != TremolReplySize(Reply))
        return {};
    const QByteArray Body = Reply.mid(1, Reply.size() - 1 - TailSize);
    if (Reply.mid(1 + Body.size()) != Checksum(Body) + LineFeed)
        return {};
    if (Reply[0] == ACK)
        return TTremolFiscalDeviceResponse{
            true, {static_cast<quint8>(Body[1]), static_cast<quint8>(Body[2])}, {}};
    if (Body[1] != Sequence || static_cast<uchar>(Body[2]) != Cmd)
        return {};
    return TTremolFiscalDeviceResponse{false, {}, Body.mid(HeadSize)};
}
