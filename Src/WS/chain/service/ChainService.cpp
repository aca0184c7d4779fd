#include "Src/WS/chain/service/ChainService.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLText.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/db/DatabaseError.h"
#include "Src/core/database/Locks.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/GatewayOptions.h"
#include "Src/WS/gateway/ServiceWait.h"

namespace {

const QDate NoDate(1899, 12, 30);
const QString BadAnswer = "Невалиден отговор от услугата!";

const std::pair<const char*, const char*> Refusals[] = {
    {"UNAUTHORIZED", "Неоторизиран достъп!"},
    {"SERVICE_UNAVAILABLE", "Услугата е недостъпна!"},
    {"UNSPECIFIED_ERROR", "Друга грешка!"},
    {"INCORRECT_PARAMETERS", "Некоректно подадени параметри!"},
    {"INACTIVE_CARD", "Картата е неактивна!"},
    {"Username or password is incorrect!", "Грешни потребителско и/име или парола за достъп до услугата!"},
    {"PHARM_ID_NOT_SPECIFIED", "Няма указани настройки за обекта в настройките на сървъра!"}};

QString Translated(const QString& Reason)
{
    for (const auto& [Code, Text] : Refusals)
        if (Reason.compare(Code, Qt::CaseInsensitive) == 0)
            return Text;
    return RefusalInWords(Reason);
}

bool IsTrueText(const QString& Text)
{
    return Text.compare("true", Qt::CaseInsensitive) == 0;
}

TXMLDocument ParsedOrNone(const QByteArray& Answer)
{
    try {
        return TXMLDocument::FromBytes(Answer);
    } catch (const EXMLError&) {
        return {};
    }
}

QString Spelled(const QVariant& Value)
{
    constexpr int Digits = 15;
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return QString::number(Value.value<Currency>().ToDouble(), 'g', Digits);
    switch (Value.typeId()) {
    case QMetaType::Double:
        return QString::number(Value.toDouble(), 'g', Digits);
    case QMetaType::QDate:
    case QMetaType::QDateTime: {
        const QDateTime Time = Value.toDateTime().isValid() ? Value.toDateTime() : NoDate.startOfDay();
        return Time.toOffsetFromUtc(Time.offsetFromUtc()).toString(Qt::ISODateWithMs);
    }
    default:
        return Value.toString();
    }
}

} // namespace

QString TChainValues::Text(const QString& Name) const
{
    return XMLGetAttributeText(Name, &Node);
}

int TChainValues::Integer(const QString& Name) const
{
    return OrNone(WholeIn, Text(Name)).value_or(-1);
}

double TChainValues::Number(const QString& Name) const
{
    const std::optional<double> Value = OrNone(NumberIn, Text(Name));
    if (!Value)
        throw EError(BadAnswer + " (" + Name + ")");
    return *Value;
}

bool TChainValues::Flag(const QString& Name) const
{
    return IsTrueText(Text(Name));
}

QDateTime TChainValues::Written(const QString& Name) const
{
    const QDateTime Time = QDateTime::fromString(Text(Name), Qt::ISODateWithMs);
    return Time.date() > NoDate ? QDateTime(Time.date(), Time.time()) : QDateTime();
}

QDateTime TChainValues::Local(const QString& Name) const
{
    return QDateTime::fromString(Text(Name), Qt::ISODateWithMs).toLocalTime();
}

void SetValues(TXMLNode& Node, const QList<std::pair<const char*, QVariant>>& Attributes)
{
    for (const auto& [Name, Value] : Attributes)
        Node.SetAttribute(Name, Spelled(Value));
}

TChainReply::TChainReply(const QByteArray& Answer)
    : Text(TXMLDocument::Decode(Answer)), FDocument(ParsedOrNone(Answer))
{}

const TXMLNode& TChainReply::Root() const
{
    if (!FDocument.Root())
        throw EError(BadAnswer);
    return *FDocument.Root();
}

QString TChainReply::Tag(const QString& Name) const
{
    return GetXMLTagText(Text, Name);
}

bool TChainReply::IsTrue(const QString& Name) const
{
    return IsTrueText(Tag(Name).trimmed());
}

std::vector<TChainValues> TChainReply::List(const QString& Container, const QString& Name) const
{
    std::vector<TChainValues> Found;
    if (const TXMLNode* Items = XMLFindChildNode(Container, &Root()))
        for (const TXMLNode& Item : Items->ChildNodes())
            if (Item.Name() == Name)
                Found.push_back({Item});
    return Found;
}

void RaiseBehind(const QString& Failure)
{
    try {
        throw;
    } catch (const EAbort&) {
        throw;
    } catch (const EDatabaseError&) { // these two are shown by their kind
        throw;
    } catch (const ELocked&) {
        throw;
    } catch (const EChainRefusal& Refusal) {
        throw EChainRefusal(Failure + Refusal.Message(), Refusal.Answer);
    } catch (const EError& Error) {
        if (Error.MayBeDone())
            throw EError(Failure + Error.Message());
        throw ENotDone(Failure + Error.Message());
    }
}

TChainService::TChainService(EAccount Account, const QString& WaitText, const QString& Failure)
    : FWaitText(WaitText), FFailure(Failure.isEmpty() ? Failure : Failure + ": \r\n")
{
    const auto& Mode = GeneralOptions->WorkingMode;
    if (Mode.WSServerAddress().trimmed().isEmpty())
        throw EError(
            "Няма адрес на сървъра на веригата. Въведете го в общите настройки, \"Режим на работа\".");
    FClient.Server =
        ServiceAddress(Mode.WSServerAddress(), GeneralOptions->QuantityCheckServicePort().toInt()) +
        "/OvC1WS/api";
    FClient.Token = Account == EAccount::Loyalty
                        ? TUserToken{GeneralOptions->LoyaltyProgramUserName(),
                                     GeneralOptions->LoyaltyProgramPassword().Reveal(), "1", N18Now}
                        : TUserToken{Mode.WSUserName(), Mode.WSPassword().Reveal(), "1", N18Now};
    FClient.ReadTimeout = 30000;
    FClient.TotalTimeout = 120000;
    FClient.WhileWaiting = TWhileWaiting::Repaint;
}

TChainReply TChainService::Get(const QStringList& Path) const
{
    return Ask([&](const TServiceClient& Client) { return Client.Get(Path); });
}

TChainReply TChainService::Post(const QStringList& Path, const TXMLDocument& Request) const
{
    return Ask([&](const TServiceClient& Client) { return Client.Post(Path, Request.ToBytes()); });
}

TChainReply TChainService::Ask(const std::function<QByteArray(const TServiceClient&)>& Request) const
{
    try {
        return AskPlainly(Request);
    } catch (const EError&) {
        RaiseBehind(FFailure);
    }
}

TChainReply TChainService::AskPlainly(const std::function<QByteArray(const TServiceClient&)>& Request) const
{
    std::optional<TServiceWait> Wait;
    TServiceClient Client = FClient;
    if (!FWaitText.isEmpty()) {
        Wait.emplace(FWaitText).Accompany(Client);
    }
    const QByteArray Answer = Request(Client);
    TChainReply Reply(Answer);
    if (QString Reason; !CheckWSResponseText(Reply.Text, Reason)) {
        if (Reason.isEmpty()) // half an answer, or another server's
            throw EError(BadAnswer);
        throw EChainRefusal(Translated(Reason), Answer);
    }
    return Reply;
}

QStringList PharmacyPath(const QStringList& Before, const QStringList& After)
{
    return Before + GeneralOptions->PHARMACY_NO().split('/') + After;
}

QString ChainPathTime(const QDateTime& Time)
{
    return Time.toString("ddMMyyyyHHmmss");
}
