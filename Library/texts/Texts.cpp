#include "Library/texts/Texts.h"

#include "Platform/values/CodePages.h"

QString TrimLeftChar(const QString& Text, QChar Char)
{
    return Text.mid(std::find_if(Text.begin(), Text.end(), [&](QChar Each) { return Each != Char; }) -
                    Text.begin());
}

QString TrimRightChar(const QString& Text, QChar Char)
{
    qsizetype Length = Text.size();
    while (Length > 0 && Text[Length - 1] == Char)
        --Length;
    return Text.left(Length);
}

QString PadLeftChar(const QString& Text, QChar Char, int Width)
{
    return Text.rightJustified(Width, Char);
}
QString PadRightChar(const QString& Text, QChar Char, int Width)
{
    return Text.leftJustified(Width, Char);
}

QString PadBetween(QString Left, const QString& Right, int Width, QChar PadChar)
{
    const qsizetype Room = Width - Right.size();
    return Room < 0 ? Left + Right : Left.leftJustified(Room, PadChar, true) + Right;
}

bool IsDigit(QChar Char)
{
    return Char >= '0' && Char <= '9';
}

bool IsDigitsOnly(const QString& Text)
{
    return std::all_of(Text.begin(), Text.end(), IsDigit);
}

int ClassifyDigits(const QString& Text)
{
    const auto Digits = std::count_if(Text.begin(), Text.end(), IsDigit);
    return Text.isEmpty() ? 2 : Digits == 0 ? 0 : Digits == Text.size() ? 1 : 2;
}

QStringList FirstFew(const QStringList& Lines, qsizetype Shown)
{
    return Lines.size() <= Shown ? Lines
                                 : Lines.first(Shown) << QString("... и още %1").arg(Lines.size() - Shown);
}

bool ContainsCyrillic(const QString& Text)
{
    return std::any_of(Text.begin(), Text.end(), [](QChar Char) { return Char >= u'А' && Char <= u'я'; });
}

int BackPosChar(QChar Char, const QString& Text, int N)
{
    qsizetype At = Text.size();
    do
        At = At > 0 ? Text.lastIndexOf(Char, At - 1) : -1;
    while (At >= 0 && N-- > 0);
    return static_cast<int>(At) + 1;
}

QString MikToWin1251(QByteArrayView Text)
{
    QByteArray Bytes = Text.toByteArray();
    for (char& Byte : Bytes)
        if (const auto Code = static_cast<uchar>(Byte); Code >= 0x80 && Code <= 0xBF)
            Byte = static_cast<char>(Code + 0x40);
    return FromWin1251(Bytes);
}
