#include "Tests/Peers/chain/AvailabilityService.h"

#include "Platform/xml/XMLDocument.h"

#include <QCryptographicHash>

#include <openssl/evp.h>

namespace {

constexpr quint64 Prime = 9223372036854775783ULL, Base = 5, Secret = 918273645546372819ULL;

quint64 Power(quint64 Number, quint64 Exponent)
{
    unsigned __int128 Result = 1, Square = Number % Prime;
    for (; Exponent > 0; Exponent >>= 1, Square = Square * Square % Prime)
        if (Exponent & 1)
            Result = Result * Square % Prime;
    return quint64(Result);
}

QByteArray Decrypted(const QByteArray& Base64, const QByteArray& Key)
{
    const QByteArray Bytes = QByteArray::fromBase64(Base64);
    QByteArray Result(Bytes.size() + 16, '\0');
    int Size = 0;
    EVP_CIPHER_CTX* Cipher = EVP_CIPHER_CTX_new();
    EVP_DecryptInit_ex(Cipher, EVP_aes_128_ecb(), nullptr, reinterpret_cast<const uchar*>(Key.constData()),
                       nullptr);
    EVP_CIPHER_CTX_set_padding(Cipher, 0);
    EVP_DecryptUpdate(Cipher, reinterpret_cast<uchar*>(Result.data()), &Size,
                      reinterpret_cast<const uchar*>(Bytes.constData()), int(Bytes.size()));
    EVP_CIPHER_CTX_free(Cipher);
    Result.truncate(Size);
    while (Result.endsWith('\0'))
        Result.chop(1);
    return Result;
}

const TXMLNode* Find(const TXMLNode& Node, const QString& Name)
{
    if (Node.Name().section(':', -1) == Name)
        return &Node;
    for (const TXMLNode& Child : Node.ChildNodes())
        if (const TXMLNode* Found = Find(Child, Name))
            return Found;
    return nullptr;
}

QByteArray InEnvelope(const QByteArray& Body)
{
    return "<soap:Envelope xmlns:soap=\"http://schemas.xmlsoap.org/soap/envelope/\"><soap:Body>" + Body +
           "</soap:Body></soap:Envelope>";
}

QByteArray Returned(const QByteArray& Operation, const QByteArray& Value)
{
    return InEnvelope("<ns:" + Operation + "Response xmlns:ns=\"http://quarnel.example/\"><return>" + Value +
                      "</return></ns:" + Operation + "Response>");
}

} // namespace

QByteArray TAvailabilityService::Answer(const THTTPRequest& Request, const QMap<int, int>& Stock)
{
    QByteArray Session = Request.Header("Cookie").mid(8);
    const TXMLDocument Question = TXMLDocument::FromBytes(Request.Body);
    const QByteArray Operation =
        Find(*Question.Root(), "Body")->ChildNodes().front().Name().section(':', -1).toLatin1();
    if (Operation == "getServerBaseKey") {
        Session = QByteArray::number(FKeys.size() + 1);
        FKeys[Session];
        return THTTPServer::Reply(Returned(Operation, QByteArray::number(Base)), "200 OK",
                                  "Set-Cookie: session=" + Session + "; Path=/\r\n");
    }
    if (!FKeys.contains(Session))
        return THTTPServer::Reply(
            InEnvelope("<soap:Fault><faultstring>No session</faultstring></soap:Fault>"));
    if (Operation == "getServerModuloKey")
        return THTTPServer::Reply(Returned(Operation, Modulus));
    if (Operation == "exchangePublicKeys") {
        const quint64 Other = Find(*Question.Root(), "arg0")->Text().toULongLong();
        FKeys[Session] =
            QCryptographicHash::hash(QByteArray::number(Power(Other, Secret)), QCryptographicHash::Md5);
        return THTTPServer::Reply(Returned(Operation, QByteArray::number(Power(Base, Secret))));
    }
    const QByteArray Key = FKeys.take(Session); // a key serves for one question only
    if (Operation != "smCheckQuantities" || Key.isEmpty())
        return THTTPServer::Reply(InEnvelope("<soap:Fault><faultstring>No key</faultstring></soap:Fault>"));
    const QString Data = CheckQuantities(Request, Key, Stock);
    return THTTPServer::Reply(
        Returned(Operation, "<objectData>" + Data.toHtmlEscaped().toUtf8() + "</objectData>"));
}

QByteArray TAvailabilityService::CheckQuantities(const THTTPRequest& Request, const QByteArray& Key,
                                                 const QMap<int, int>& Stock)
{
    ++Questions;
    if (Decrypted(Request.Header("Username"), Key) != User ||
        Decrypted(Request.Header("Password"), Key) != Password)
        return "<error_code>2</error_code><error_descr>Unknown user</error_descr>";
    const TXMLDocument Envelope = TXMLDocument::FromBytes(Request.Body);
    const TXMLDocument Asked = TXMLDocument::FromText(Find(*Envelope.Root(), "objectData")->Text());
    const bool Online = Asked.Root()->ChildNodes().front().Text() == "1";
    QByteArray Rows;
    for (const TXMLNode& Article : Asked.Root()->ChildNodes())
        if (Article.Name() == "article_code") {
            const QByteArray ID = Article.Text().toUtf8(), Left = QByteArray::number(Stock.value(ID.toInt()));
            Rows +=
                "<article_code><art_ph><ArticleID>" + ID + "</ArticleID><PharmID>17</PharmID>" +
                "<PharmName>Здраве & Ко</PharmName><QuantityLeft1>" + Left +
                "</QuantityLeft1><PackQuantityLeft1>" + Left +
                ".5</PackQuantityLeft1><SalePrice1>6.8</SalePrice1><ExpiryDate1>30.06.2031</ExpiryDate1>" +
                "<ObjectState>" + (Online ? "OK" : "OFFLINE") + "</ObjectState></art_ph></article_code>";
        }
    return "<article_codes>" + Rows + "</article_codes>";
}
