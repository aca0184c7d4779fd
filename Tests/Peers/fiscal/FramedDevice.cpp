#include "Tests/Peers/fiscal/FramedDevice.h"

#include "Platform/values/CodePages.h"

#include <QRegularExpression>

namespace {

QByteArray Sum(const QByteArray& Bytes)
{
    int Total = 0;
    for (char Byte : Bytes)
        Total += static_cast<uchar>(Byte);
    QByteArray Result(4, '0');
    for (int At = 3; At >= 0; --At, Total /= 16)
        Result[At] = static_cast<char>(0x30 + Total % 16);
    return Result;
}

} // namespace

int TFramedDevice::Number(const QByteArray& Bytes) const
{
    int Value = 0;
    for (char Byte : Bytes)
        Value = FNumberSize == 1 ? static_cast<uchar>(Byte) : Value * 16 + Byte - 0x30;
    return Value;
}

QByteArray TFramedDevice::Number(int Value) const
{
    if (FNumberSize == 1)
        return QByteArray(1, static_cast<char>(Value));
    QByteArray Result = QByteArray::number(Value, 16).rightJustified(4, '0');
    for (char& Digit : Result)
        Digit = static_cast<char>(Digit >= 'a' ? Digit - 'a' + 0x3A : Digit);
    return Result;
}

QByteArray TFramedDevice::Receive(const QByteArray& Bytes)
{
    FArrived += Bytes;
    QByteArray Answer;
    for (qsizetype End; (End = FArrived.indexOf('\x03')) >= 0;) {
        const QByteArray Frame = FArrived.left(End + 1);
        FArrived.remove(0, End + 1);
        const qsizetype Inner = Frame.size() - 6;
        const QByteArray Body = Frame.mid(1, Inner);
        const bool IsSound = Inner >= 2 * FNumberSize + 2 && Frame[0] == '\x01' && Body.endsWith('\x05') &&
                             Number(Body.left(FNumberSize)) == 0x20 + Inner &&
                             Frame.mid(1 + Inner, 4) == Sum(Body);
        if (!IsSound) {
            Answer += '\x15';
            continue;
        }
        const char Seq = Body[FNumberSize];
        if (Seq != FLastSeq) {
            FLastSeq = Seq;
            const QByteArray Data = Body.mid(2 * FNumberSize + 1).chopped(1);
            FLastReply = Reply(Seq, Number(Body.mid(FNumberSize + 1, FNumberSize)), FromWin1251(Data));
        }
        Answer += FLastReply;
    }
    return Answer;
}

QByteArray TFramedDevice::Reply(char Seq, int Cmd, const QString& Text)
{
    QByteArray Status(FStatusSize, '\x80');
    const auto Set = [&](int Byte, int Bit) { Status[Byte] = static_cast<char>(Status[Byte] | 1 << Bit); };
    QString Data;
    try {
        Require(!IsPaperOut || Cmd == 62 || Cmd == 76 || Cmd == 90, {2, 0});
        Data = Execute(Cmd, Text);
    } catch (const TRefusal& Refusal) {
        Data = RefusalData();
        Set(Refusal.Byte, Refusal.Bit);
        if (Refusal.Bit != WrongPassword.Bit)
            Set(0, 5);
    }
    if (IsJournalEnding)
        Set(2, 2);
    if (IsMemoryFaulty)
        Set(4, 5);
    if (!IsClockSet)
        Set(0, 2);
    if (Till.Mode() != TTill::Closed)
        Set(2, Till.IsFiscal() ? 3 : 5);
    const QByteArray Content = Seq + Number(Cmd) + ToWin1251(Data) + '\x04' + Status + '\x05';
    const QByteArray Body = Number(static_cast<int>(0x20 + FNumberSize + Content.size())) + Content;
    return '\x01' + Body + Sum(Body) + '\x03';
}

QStringList TFramedDevice::Take(const QString& Pattern, const QString& Text)
{
    const QRegularExpression Expression(QRegularExpression::anchoredPattern(Pattern),
                                        QRegularExpression::DotMatchesEverythingOption);
    const auto Match = Expression.match(Text);
    Require(Match.hasMatch(), BadSyntax);
    return Match.capturedTexts();
}
