#include "Src/WS/chain/availability/CentralAvailability.h"

#include "Library/exchange/BigInteger.h"
#include "Library/exchange/Encodings.h"
#include "Library/exchange/ServiceClient.h"
#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLText.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/GatewayOptions.h"

#include <QThread>

#include <openssl/evp.h>

namespace {

constexpr int Unreachable = -1, UnknownUser = 2;

const TEnvVar<QString> ServiceNamespace{"OvCentralWSNamespace", "http://quarnel.example/"};

QString Explained(int Status, const QString& Reason)
{
    return "Проверката за наличност не може да бъде осъществена!\r\n" +
           (Status == Unreachable   ? "Грешка при свързване със сървъра!"
            : Status == UnknownUser ? "Непознат потребител или грешна парола!"
                                    : Reason);
}

// The first element of a name, whatever stands before its colon, at any depth.
const TXMLNode* FindDeep(const TXMLNode& Node, const QString& Name)
{
    if (Node.Name().section(':', -1).compare(Name, Qt::CaseInsensitive) == 0)
        return &Node;
    for (const TXMLNode& Child : Node.ChildNodes())
        if (const TXMLNode* Found = FindDeep(Child, Name))
            return Found;
    return nullptr;
}

// One conversation with the service, which knows the caller by his cookie.
class TAvailabilitySession {
public:
    explicit TAvailabilitySession(const TChainServer& Server) : FNamespace(Server.Namespace)
    {
        FClient.Server = Server.Address + "/OvCWS/WS";
        FClient.ReadTimeout = FClient.TotalTimeout = Server.Timeout;
        FClient.MostBytes = 64 << 20;
        FClient.OnWaiting = Server.OnWaiting;
        FClient.AddHeader("SOAPAction", "\"\"");
    }

    // Gives both sides the same key, which nobody who listens can compute.
    void AgreeOnKey()
    {
        const QString Base = Ask("getServerBaseKey"), Modulus = Ask("getServerModuloKey");
        CheckNumbers(Base, Modulus);
        TBigInteger Secret;
        Secret.AssignRandomDigits(100);
        Secret.NextLikelyPrime();
        const auto Power = [&](const QString& Number) {
            TBigInteger Result(Number);
            Result.ModPower(Secret, TBigInteger(Modulus));
            return Result.ToDecimalText(false);
        };
        const QString Other = Ask("exchangePublicKeys", TextElement("arg0", Power(Base)));
        FKey = QCryptographicHash::hash(Power(Other).toLatin1(), QCryptographicHash::Md5);
    }

    void LogIn(const QString& UserName, const TSecret& Password)
    {
        FClient.AddHeader("Username", Encrypted(UserName));
        FClient.AddHeader("Password", Encrypted(Password.Reveal()));
    }

    QString CheckQuantities(const QString& Articles)
    {
        return Ask("smCheckQuantities",
                   "<obj xsi:type=\"NS1:wsRemoteObject\">" + TextElement("objectData", Articles) + "</obj>",
                   "objectData");
    }

private:
    static QString TextElement(const QString& Name, const QString& Text)
    {
        return QString("<%1 xsi:type=\"xsd:string\">%2</%1>").arg(Name, XMLEscape(Text));
    }

    // Refuses numbers of any size: a service could keep this computer busy with them for hours.
    static void CheckNumbers(const QString& Base, const QString& Modulus)
    {
        constexpr int MostDigits = 1234; // of 4096 bits
        const auto IsNumber = [](const QString& Text) {
            return !Text.isEmpty() && Text.size() <= MostDigits &&
                   std::ranges::all_of(Text, [](QChar Char) { return Char >= '0' && Char <= '9'; });
        };
        if (!IsNumber(Base) || !IsNumber(Modulus) || TBigInteger(Base).CompareInt64(1) <= 0 ||
            TBigInteger(Modulus).Compare(TBigInteger(Base)) <= 0)
            throw EError("Услугата предлага невалиден ключ.");
    }

    QString Ask(const QString& Operation, const QString& Arguments = {}, const QString& Answer = "return")
    {
        const QString Envelope =
            QString(R"(<?xml version="1.0" encoding="utf-8"?>)"
                    R"(<SOAP-ENV:Envelope xmlns:SOAP-ENV="http://schemas.xmlsoap.org/soap/envelope/")"
                    R"( xmlns:xsd="http://www.w3.org/2001/XMLSchema")"
                    R"( xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">)"
                    R"(<SOAP-ENV:Body SOAP-ENV:encodingStyle="http://schemas.xmlsoap.org/soap/encoding/">)"
                    R"(<NS1:%1 xmlns:NS1="%2">%3</NS1:%1></SOAP-ENV:Body></SOAP-ENV:Envelope>)")
                .arg(Operation, XMLEscape(FNamespace), Arguments);
        const TXMLDocument Reply =
            TXMLDocument::FromBytes(FClient.Post({}, Envelope.toUtf8(), "text/xml; charset=utf-8"));
        if (const TXMLNode* Fault = FindDeep(*Reply.Root(), "faultstring"))
            throw EError(Fault->Text());
        const TXMLNode* Found = FindDeep(*Reply.Root(), Answer);
        return Found ? Found->Text().trimmed() : throw EError("Услугата върна празен отговор.");
    }

    // Encrypts in whole blocks, the last one filled up with zeros.
    QByteArray Encrypted(const QString& Text) const
    {
        constexpr int Block = 16;
        QByteArray Bytes = Text.toUtf8();
        Bytes.append((Block - Bytes.size() % Block) % Block, '\0');
        const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> Cipher(EVP_CIPHER_CTX_new(),
                                                                                     EVP_CIPHER_CTX_free);
        QByteArray Result(Bytes.size(), '\0');
        int Size = 0;
        const auto* Key = reinterpret_cast<const uchar*>(FKey.constData());
        if (!EVP_EncryptInit_ex(Cipher.get(), EVP_aes_128_ecb(), nullptr, Key, nullptr) ||
            !EVP_CIPHER_CTX_set_padding(Cipher.get(), 0) ||
            !EVP_EncryptUpdate(Cipher.get(), reinterpret_cast<uchar*>(Result.data()), &Size,
                               reinterpret_cast<const uchar*>(Bytes.constData()), int(Bytes.size())))
            throw EError("Потребителят не може да бъде шифрован.");
        return QByteArray("") + Result.toBase64(); // in one line, as a header must be
    }

    TServiceClient FClient;
    const QString FNamespace;
    QByteArray FKey;
};

QString QuestionText(const QList<int>& Articles, bool Online)
{
    QString Text = XMLElement(Online ? "1" : "0", "use_online_data", false);
    for (const int Article : Articles)
        Text += XMLElement(QString::number(Article), "article_code", false);
    return XMLElement(Text, "article_codes", false);
}

// The texts between the tags of all elements of a name. They aren't escaped, so no parser would take them.
std::vector<QStringView> ElementsOf(QStringView Text, const QString& Name)
{
    const QString Opening = XMLOpenTag(Name), Closing = XMLCloseTag(Name);
    std::vector<QStringView> Found;
    for (qsizetype At = 0; (At = Text.indexOf(Opening, At)) >= 0;) {
        At += Opening.size();
        const qsizetype End = Text.indexOf(Closing, At);
        if (End < 0)
            break;
        Found.push_back(Text.mid(At, End - At));
        At = End + Closing.size();
    }
    return Found;
}

TCentralStockRow ReadRow(QStringView Text)
{
    const auto Value = [&](const QString& Name) { return GetXMLTagText(Text, Name).trimmed(); };
    TCentralStockRow Row{.ArticleID = Value("ArticleID").toInt(),
                         .PharmID = Value("PharmID").toInt(),
                         .PharmName = Value("PharmName"),
                         .ObjectState = Value("ObjectState"),
                         .Stores = {}};
    for (int Kind = 0; Kind < 3; ++Kind) {
        const QString No = QString::number(Kind + 1);
        Row.Stores[Kind] = {Value("QuantityLeft" + No).toInt(), Value("PackQuantityLeft" + No).toDouble(),
                            Value("SalePrice" + No).toDouble(), Value("ExpiryDate" + No)};
    }
    return Row;
}

TCentralStock ReadAnswer(const QString& Text)
{
    if (const QString Code = GetXMLTagText(Text, "error_code"); !Code.isEmpty()) {
        bool IsNumber = false;
        const int Status = Code.trimmed().toInt(&IsNumber);
        throw EAvailability(IsNumber ? Status : Unreachable, GetXMLTagText(Text, "error_descr"));
    }
    TCentralStock Stock;
    const QString Articles = GetXMLTagText(Text, "article_codes");
    for (const QStringView Article : ElementsOf(Articles, "article_code"))
        for (const QStringView Row : ElementsOf(Article, "art_ph"))
            Stock.append(ReadRow(Row));
    return Stock;
}

TCentralStock AskOnce(const TChainServer& Server, const QList<int>& Articles, bool Online)
{
    TAvailabilitySession Session(Server);
    try {
        Session.AgreeOnKey();
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw EAvailability(Unreachable, Error.Message());
    }
    try {
        Session.LogIn(Server.UserName, Server.Password);
        return ReadAnswer(Session.CheckQuantities(QuestionText(Articles, Online)));
    } catch (const EAbort&) {
        throw;
    } catch (const EAvailability&) {
        throw;
    } catch (const EError& Error) {
        throw EAvailability(0, Error.Message());
    }
}

} // namespace

EAvailability::EAvailability(int Status, const QString& Reason)
    : EError(Explained(Status, Reason)), Status(Status)
{}

TChainServer GetChainServer()
{
    const auto& Mode = GeneralOptions->WorkingMode;
    return {.Address =
                ServiceAddress(Mode.WSServerAddress(), GeneralOptions->QuantityCheckServicePort().toInt()),
            .UserName = Mode.WSUserName(),
            .Password = Mode.WSPassword(),
            .Namespace = ServiceNamespace()};
}

TCentralStock CheckCentralAvailability(const TChainServer& Server, const QList<int>& Articles, bool Online)
{
    constexpr int Pause = 500;
    try {
        return AskOnce(Server, Articles, Online);
    } catch (const EAvailability& Error) {
        if (Error.Status != UnknownUser)
            throw;
    }
    QThread::msleep(Pause); // now and then the service knows its users only at the second question
    return AskOnce(Server, Articles, Online);
}
