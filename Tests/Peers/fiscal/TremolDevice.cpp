#include "Tests/Peers/fiscal/TremolDevice.h"

#include "Platform/values/CodePages.h"

#include <QRegularExpression>

namespace {

constexpr char BadSyntax = 0x34;
constexpr char NotAllowed = 0x32;

QByteArray XorSum(const QByteArray& Bytes)
{
    uchar Total = 0;
    for (char Byte : Bytes)
        Total = static_cast<uchar>(Total ^ static_cast<uchar>(Byte));
    return QByteArray(1, static_cast<char>(0x30 + Total / 16)) + static_cast<char>(0x30 + Total % 16);
}

QStringList Take(const char* Pattern, const QString& Text)
{
    const QRegularExpression Expression(QRegularExpression::anchoredPattern(Pattern),
                                        QRegularExpression::DotMatchesEverythingOption);
    return Expression.match(Text).capturedTexts();
}

} // namespace

QByteArray TTremolDevice::Receive(const QByteArray& Bytes)
{
    FArrived += Bytes;
    QByteArray Answer;
    while (!FArrived.isEmpty()) {
        if (FArrived[0] != 0x02) {
            if (FArrived[0] == 0x09)
                Answer += static_cast<char>(IsPaperOut ? 0x42 : 0x40);
            FArrived.remove(0, 1);
            continue;
        }
        const int Inner = FArrived.size() > 1 ? static_cast<uchar>(FArrived[1]) - 0x20 : 0;
        if (FArrived.size() < 2 || FArrived.size() < Inner + 4)
            break;
        const QByteArray Frame = FArrived.left(Inner + 4);
        FArrived.remove(0, Frame.size());
        const QByteArray Body = Frame.mid(1, Inner);
        const bool IsSound = Inner >= 3 && Frame.endsWith('\n') && Frame.mid(1 + Inner, 2) == XorSum(Body);
        Answer += IsSound ? this->Answer(Body) : QByteArray(1, 0x15);
    }
    return Answer;
}

QByteArray TTremolDevice::Answer(const QByteArray& Body)
{
    const int Cmd = static_cast<uchar>(Body[2]);
    const auto Found = Data(Cmd);
    if (Found) {
        const QByteArray Reply = static_cast<char>(0x23 + Found->size()) + Body.mid(1, 2) + *Found;
        return '\x02' + Reply + XorSum(Reply) + '\n';
    }
    char CommandError = NotAllowed;
    const bool Done = Execute(Cmd, FromWin1251(Body.mid(3)), CommandError);
    const QByteArray Reply = Body.mid(1, 1) + '0' + (Done ? '0' : CommandError);
    return '\x06' + Reply + XorSum(Reply) + '\n';
}

std::optional<QByteArray> TTremolDevice::Data(int Cmd) const
{
    switch (Cmd) {
    case 32: {
        QByteArray Status(7, '\x80');
        if (!IsClockSet)
            Status[0] = '\x88';
        if (Till.Mode() != TTill::Closed)
            Status[2] = static_cast<char>(Till.IsFiscal() ? 0x8A : 0x81);
        return Status;
    }
    case 96:
        return "SIM;1.00;" + SerialNumber.toLatin1() + ";02000001";
    case 104:
        return Till.Clock().toString("dd-MM-yyyy hh:mm").toLatin1();
    case 113:
        return QByteArray::number(Till.DocumentNo()).rightJustified(6, '0');
    default:
        return {};
    }
}

bool TTremolDevice::Open(const QString& Text)
{
    const QStringList Sale = Take(R"(\d+;[^;]*;0;1;0(?:\$(.+))?)", Text);
    const QStringList Storno =
        Take(R"(\d+;[^;]*;0;1;@;[012];\d{6,};\d\d-\d\d-\d\d \d\d:\d\d;\d{8};(.+))", Text);
    if ((Sale.isEmpty() && Storno.isEmpty()) || !Admits(Text.section(';', 1, 1)))
        return false;
    return Till.Open(Storno.isEmpty() ? TTill::Sale : TTill::Storno, (Sale + Storno).value(1));
}

bool TTremolDevice::Execute(int Cmd, const QString& Text, char& CommandError)
{
    const auto Fits = [&](const QStringList& Parts) {
        CommandError = Parts.isEmpty() ? BadSyntax : NotAllowed;
        return !Parts.isEmpty();
    };
    switch (Cmd) {
    case 42:
    case 43:
        return Text.isEmpty();
    case 47:
        return Till.Mode() == TTill::Service && Till.Close();
    case 48:
        return Open(Text);
    case 49: {
        const QStringList Parts =
            Take(R"((.{36,73});([АБВГДЕЖЗA-H]);(-?\d+\.\d\d)(?:\*(\d+\.\d{3});)?)", Text);
        return Fits(Parts) && Till.Sell(Parts[1].trimmed(), Parts[2], Currency::FromString(Parts[3]),
                                        Parts.size() > 4 ? Parts[4].toDouble() : 1);
    }
    case 53: {
        const QStringList Parts = Take(R"((\d|1[01]);0;("|\d+\.\d\d))", Text);
        const bool IsRest = !Parts.isEmpty() && Parts[2] == "\"";
        return Fits(Parts) &&
               Till.Pay(Parts[1], IsRest ? std::nullopt : std::optional(Currency::FromString(Parts[2])));
    }
    case 55:
        return Till.PrintText(Text);
    case 56:
        return Till.IsFiscal() && Till.Close();
    case 57:
        return Till.Cancel();
    case 58:
        return Till.PrintDuplicate();
    case 59: {
        const QStringList Parts = Take(R"(\d+;[^;]*;0;(-?\d+\.\d\d)\$1)", Text);
        return Fits(Parts) && Till.MoveCash(Currency::FromString(Parts[1]));
    }
    case 72:
        IsClockSet = Till.SetClock(QDateTime::fromString(Text, "dd-MM-yy hh:mm:ss").addYears(100));
        return IsClockSet;
    case 127:
        return Fits(Take("[XZ]", Text)) && Till.Report(Text == "Z");
    default:
        CommandError = 0x31;
        return false;
    }
}
