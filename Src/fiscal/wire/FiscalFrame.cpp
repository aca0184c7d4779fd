#include "Src/fiscal/wire/FiscalFrame.h"

#include "Platform/values/Errors.h"

#include <numeric>

namespace {

constexpr int LengthBase = 0x20;
constexpr int ChecksumSize = 4;

QByteArray Nibbles(int Value)
{
    QByteArray Result;
    for (int Shift = 12; Shift >= 0; Shift -= 4)
        Result += static_cast<char>('0' + (Value >> Shift & 0xF));
    return Result;
}

} // namespace

QByteArray FrameChecksum(const QByteArray& Body)
{
    return Nibbles(std::accumulate(Body.begin(), Body.end(), 0,
                                   [](int Sum, char Byte) { return Sum + static_cast<uchar>(Byte); }));
}

QByteArray TFiscalFrame::Number(int Value) const
{
    return FNumberSize == 1 ? QByteArray(1, static_cast<char>(Value)) : Nibbles(Value);
}

int TFiscalFrame::NumberAt(const QByteArray& Bytes, qsizetype At) const
{
    if (FNumberSize == 1)
        return static_cast<uchar>(Bytes[At]);
    int Value = 0;
    for (char Digit : Bytes.mid(At, FNumberSize)) {
        if (Digit < '0' || Digit > '?')
            return -1;
        Value = Value << 4 | (Digit - '0');
    }
    return Value;
}

QByteArray TFiscalFrame::Build(int Seq, int Cmd, const QByteArray& Data) const
{
    const qsizetype Length = LengthBase + 2 * FNumberSize + 2 + Data.size();
    if (Length > (FNumberSize == 1 ? 0xFF : 0xFFFF))
        throw EError("Текстът е твърде дълъг за фискалното устройство. Съкратете го.");
    const QByteArray Body = Number(static_cast<int>(Length)) + static_cast<char>(Seq) + Number(Cmd) + Data +
                            static_cast<char>(ENQ);
    return static_cast<char>(SOH) + Body + FrameChecksum(Body) + static_cast<char>(ETX);
}

TFiscalFrame::TOutcome TFiscalFrame::Take(QByteArray& Arrived, TFiscalDeviceResponse& Response) const
{
    const qsizetype Start = Arrived.indexOf(SOH);
    if (Start < 0 || Arrived.size() <= Start + FNumberSize)
        return Incomplete;
    const int Length = NumberAt(Arrived, Start + 1) - LengthBase;
    if (Length < 2 * FNumberSize + 2)
        return Damaged;
    const qsizetype End = Start + 1 + Length + ChecksumSize;
    if (Arrived.size() <= End)
        return Incomplete;
    const QByteArray Body = Arrived.mid(Start + 1, Length);
    const bool IsSound = Arrived[End] == ETX && Body.endsWith(ENQ) &&
                         Arrived.mid(Start + 1 + Length, ChecksumSize) == FrameChecksum(Body) &&
                         Parse(Body, Response);
    Arrived.remove(0, End + 1);
    return IsSound ? Whole : Damaged;
}

bool TFiscalFrame::Parse(const QByteArray& Body, TFiscalDeviceResponse& Response) const
{
    const qsizetype Data = 2 * FNumberSize + 1;
    const qsizetype DataEnd = Body.indexOf(EOT, Data);
    if (DataEnd < 0)
        return false;
    Response = {};
    Response.Seq = static_cast<uchar>(Body[FNumberSize]);
    Response.Cmd = NumberAt(Body, FNumberSize + 1);
    Response.Data = Body.mid(Data, DataEnd - Data);
    const QByteArray Status = Body.mid(DataEnd + 1, Body.size() - DataEnd - 2);
    std::copy_n(Status.begin(), qMin<qsizetype>(Status.size(), 8), Response.Status.begin());
    return Response.Cmd >= 0;
}
