#include "Library/exchange/UserToken.h"

#include "Library/exchange/Encodings.h"
#include "Platform/http/HttpClient.h"

#include <QRandomGenerator>

void TUserToken::AddTo(THTTPClient& Client) const
{
    const QByteArray Nonce = MakeWSSENonce();
    const QByteArray Created = MakeWSSECreated(Clock());
    Client.AddHeader("Authorization", "WSSE profile=\"UsernameToken\"");
    Client.AddHeader("X-WSSE", "UsernameToken Username=\"" + ToWin1251(UserName) + "\",PasswordDigest=\"" +
                                   MakeWSSEPasswordDigest(Password, APICode, Nonce, Created) +
                                   "\",Nonce = \"" + Nonce + "\",Created = \"" + Created + "\",ApiCode = \"" +
                                   ToWin1251(APICode) + "\"");
}

QByteArray MakeWSSENonce()
{
    constexpr QByteArrayView Alphabet = "1234567890abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    QByteArray Result(16, Qt::Uninitialized);
    for (char& Char : Result)
        Char = Alphabet[QRandomGenerator::system()->bounded(static_cast<int>(Alphabet.size()))];
    return Result;
}

// The services compare it with the pharmacy's own clock: local time, whatever the Z says.
QByteArray MakeWSSECreated(const QDateTime& Now)
{
    return Now.toString("yyyy-MM-dd'T'HH:mm:ss'Z'").toLatin1();
}

QByteArray MakeWSSEPasswordDigest(const QString& Password, const QString& APICode, const QByteArray& Nonce,
                                  const QByteArray& Created)
{
    const QByteArray Signed = TextToUTF8Bytes(APICode) + Nonce + Created + MD5Hex(ToWin1251(Password));
    return BytesToBase64(HexToBytes(SHA1Hex(Signed)));
}
