#include "Src/e-prescriptions/messages/NHISCalls.h"

#include "Library/exchange/XMLNodes.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/WS/gateway/HealthSystemCalls.h"

namespace {

// An event is a thousand times the place of its kind here, and the number of its message.
const QStringList EventKinds{"P", "PB", "echo_P", "preview", "epk_preview"};

} // namespace

int NHISEventID(const QString& Kind)
{
    const int Number = Kind.right(3).toInt();
    const int Place = int(EventKinds.indexOf(Number > 0 ? Kind.left(Kind.size() - 3) : Kind));
    return Place < 0 ? -1 : Place * 1000 + std::max(0, Number);
}

TNHISXml SendNHISMessage(const TNHISXml& Message, bool IsTest)
{
    const QString Echo = IsTest ? "echo_" : "";
    TNHISXml Answer(CallTVNConnectNhisServices(Echo + Message.MessageType(), Message.ToText()));
    if (Answer.MessageType().isEmpty())
        throw EGateway("Отговорът на НЗИС не може да бъде прочетен. Опитайте отново.");
    LogNHISEvent(Echo + Answer.MessageType(), Answer.ToText());
    return Answer;
}

TNHISXml AskNHIS(const TNHISXml& Message)
{
    TNHISXml Answer = SendNHISMessage(Message);
    if (Answer.IsRefusal())
        throw EGateway(Answer.GetErrorsText());
    if (Answer.MessageType() != AnswerTypeOf(Message.MessageType()))
        throw EGateway("НЗИС върна неочаквано съобщение " + Answer.MessageType() + ". Опитайте отново.");
    return Answer;
}

QList<TNHISPrescription> SearchNHISPrescriptions(int IdentifierType, const QString& Identifier,
                                                 const QString& SenderID)
{
    return ReadNHISPrescriptions(AskNHIS(BuildNHISSearch(IdentifierType, Identifier, SenderID)));
}

QList<TCertifiedDiagnosis> GetNHISBookletDiagnoses(int IdentifierType, const QString& Identifier,
                                                   const QString& SenderID)
{
    const TNHISXml Answer = AskNHIS(BuildNHISBookletRequest(IdentifierType, Identifier, SenderID));
    LogNHISEvent("epk_preview", Answer.ToText());
    return ReadBookletDiagnoses(Answer);
}

void LogNHISEvent(const QString& Kind, const QString& Xml)
{
    try {
        ChangeDatabase({lkBarcodes}, [&] {
            ExecSQL(R"(INSERT INTO NHIS_LOG (ID, LOG_DATE, EVENT_ID, USER_ID, EVENT_XML)
                       VALUES (NEXT VALUE FOR NHIS_LOG_ID, :NOW, :EVENT, :USER_ID, :XML))",
                    {{"NOW", N18Now()},
                     {"EVENT", NHISEventID(Kind)},
                     {"USER_ID", GetCurrentUserID()},
                     {"XML", StorableXml(Xml)}});
        });
    } catch (const EError& Error) {
        WriteDailyLog("NHIS log: " + Error.Message());
    }
}

void LogNHISGatewayRequest(const QString& Request, const QString& Action)
{
    const QString Packed = XMLGetAttributeText("file_action_file_id", TXMLDocument::FromText(Request).Root());
    LogNHISEvent(Action, QString::fromUtf8(QByteArray::fromBase64(Packed.toLatin1())));
}
