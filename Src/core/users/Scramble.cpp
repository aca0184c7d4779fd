#include "Src/core/users/Scramble.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"

#include <QRandomGenerator>

static constexpr int Tail = 3;
static const QString Mark = "scrambled:";

static char Noise()
{
    return static_cast<char>('A' + QRandomGenerator::system()->bounded(57));
}

void CheckPasswordCanBeKept(const QString& Text)
{
    const auto Foreign =
        std::ranges::find_if_not(Text, [](QChar Char) { return FitsWin1251(QStringView(&Char, 1)); });
    if (Foreign != Text.end())
        throw EError(QString("Знакът \"%1\" не може да се използва в парола. Изберете друга.").arg(*Foreign));
}

QByteArray ScrambleText(const QString& Text)
{
    CheckPasswordCanBeKept(Text);
    const QByteArray Plain = ToWin1251(Text);
    QByteArray Bytes;
    for (qsizetype Place = Plain.size(); Place > 0; --Place)
        Bytes.append(static_cast<char>(Plain[Place - 1] + Place)).append(Noise());
    for (int I = 0; I < Tail; ++I)
        Bytes.append(Noise());
    return Bytes;
}

QString UnscrambleText(const QByteArray& Bytes)
{
    if (Bytes.size() < Tail || Bytes.size() % 2 == 0)
        return {};
    const qsizetype Length = (Bytes.size() - Tail) / 2;
    QByteArray Plain(Length, '\0');
    for (qsizetype Place = Length; Place > 0; --Place)
        Plain[Place - 1] = static_cast<char>(Bytes[2 * (Length - Place)] - Place);
    return Length == 0 ? QString("") : FromWin1251(Plain);
}

QString SecretToText(const TSecret& Secret)
{
    return Secret.IsEmpty() ? QString("")
                            : Mark + QString::fromLatin1(ScrambleText(Secret.Reveal()).toBase64());
}

TSecret TextToSecret(const QString& Text)
{
    if (!Text.startsWith(Mark))
        return TSecret(Text);
    return TSecret(UnscrambleText(QByteArray::fromBase64(Text.mid(Mark.size()).toLatin1())));
}
