#include "Tests/Peers/http/UserTokenGuard.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QRegularExpression>

bool TUserTokenGuard::Accepts(const THTTPRequest& Request)
{
    static const QRegularExpression Token(
        "^UsernameToken Username=\"([^\"]*)\",PasswordDigest=\"([^\"]{27}=)\",Nonce = \"([0-9a-zA-Z]{16})\","
        "Created = \"(\\d{4}-\\d\\d-\\d\\dT\\d\\d:\\d\\d:\\d\\dZ)\",ApiCode = \"([^\"]*)\"$");
    const QRegularExpressionMatch Parts = Token.match(Request.Header("X-WSSE"));
    if (Request.Header("Authorization") != "WSSE profile=\"UsernameToken\"" || !Parts.hasMatch())
        return false;
    const auto Part = [&](int Index) { return Parts.captured(Index).toUtf8(); };
    const QByteArray Nonce = Part(3);
    const auto Created = QDateTime::fromString(Parts.captured(4), "yyyy-MM-dd'T'hh:mm:ss'Z'"); // local time
    const QByteArray Secret = QCryptographicHash::hash(FPassword, QCryptographicHash::Md5).toHex().toUpper();
    const QByteArray Digest =
        QCryptographicHash::hash(Part(5) + Nonce + Part(4) + Secret, QCryptographicHash::Sha1).toBase64();
    if (Part(1) != FUserName || Part(2) != Digest || FUsedNonces.contains(Nonce) ||
        qAbs(Created.secsTo(QDateTime::currentDateTime())) > 5 * 60)
        return false;
    FUsedNonces.insert(Nonce);
    return true;
}
