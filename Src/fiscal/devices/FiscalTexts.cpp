#include "Src/fiscal/devices/FiscalTexts.h"

#include "Library/values/Rounding.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"

namespace {

// Groups are numbered from 1; what is no number means the common second group.
QString GroupOf(const QString& Text, const QString& Names)
{
    bool IsNumber = false;
    const int Group = Text.toInt(&IsNumber);
    if (!IsNumber)
        return Names.mid(1, 1);
    if (Group < 1 || Group > Names.size())
        throw EError(QString("Няма данъчна група %1. Поправете стоката и опитайте отново.").arg(Text));
    return Names.mid(Group - 1, 1);
}

bool IsPartOf(const QString& Text, const char* Names)
{
    return !Text.isEmpty() && QString(Names).contains(Text);
}

} // namespace

QByteArray DeviceBytes(const QString& Text)
{
    QByteArray Bytes = ToWin1251(Text);
    Bytes.removeIf([](char Byte) { return static_cast<uchar>(Byte) < 0x20 && Byte != '\t' && Byte != '\n'; });
    return Bytes;
}

QString FormatAmount(Currency Value)
{
    return QString::number(RoundCurrencyTo2(rmHalfUp, Value).ToDouble(), 'f', 2);
}

QString FormatQuantity(double Value)
{
    return QString::number(Value, 'f', 3) + ";";
}

QString JoinLines(const QString& Text1, const QString& Text2, int Width)
{
    QStringList Lines;
    for (const QString& Text : {Text1, Text2}) {
        if (!Text.isEmpty())
            Lines += TruncateText(Text, Width);
    }
    return Lines.join('\n');
}

QString VatGroupLetter(const QString& Text)
{
    if (IsPartOf(Text, "АБВГДЕЖЗ") || IsPartOf(Text, "ABCDEFGH"))
        return Text;
    return GroupOf(Text, "АБВГДЕЖЗ");
}

QString VatGroupDigit(const QString& Text)
{
    return IsPartOf(Text, "12345678") ? Text : GroupOf(Text, "12345678");
}

QString DateTimeText(const QDateTime& DateTime)
{
    return DateTime.toString("dd-MM-yy hh:mm:ss");
}

QString StyledText(const QString& Text, const std::optional<TFiscalTextStyle>& Style)
{
    if (!Style || FDComSettings().IsKeyPadFiscalDevice)
        return Text;
    return "\t" + QString::number(Style->Size) + (Style->Bold ? "B" : "") + (Style->FlagH ? "H" : "") +
           (Style->FlagI ? "I" : "") + "," + Text;
}

TDiagnosticInfo ReadDiagnostic(const QString& Text, const QStringList& Fields)
{
    TDiagnosticInfo Info{.SerialNumber = {}, .FiscalMemoryNumber = {}, .RawText = Text};
    if (Fields.size() >= 2) {
        Info.SerialNumber = Fields[Fields.size() - 2];
        Info.FiscalMemoryNumber = Fields.last();
    }
    return Info;
}
