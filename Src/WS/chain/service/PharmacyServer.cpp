#include "Src/WS/chain/service/PharmacyServer.h"

const TComponentProtocol& PharmacyServerProtocol()
{
    using enum TComponentKind;
    static const std::vector<TComponentProperty> Customer{{"CustomerInfo", Bytes},
                                                          {"PrivateProperties", Integer}};
    static const std::vector<TComponentProperty> Size{{"PacketSize", Integer}}, Data{{"Data", Bytes}};
    static const TComponentProtocol Protocol(
        {
            {"TVirelanCommand", ""},
            {"TVirelanLoginCommand", "TVirelanCommand", {}, Customer},
            {"TVirelanLoginPacketCommand", "TVirelanLoginCommand", Size, Data},
            {"TVirelanNomActualizationCommand",
             "TVirelanLoginPacketCommand",
             {{"NomObjectType", Identifier}, {"NomObjectActualizationType", Identifier}, {"Remark", Text}}},
            {"TVirelanNomActualizationCommand1", "TVirelanNomActualizationCommand"},
            {"TVirelanPrepareReplicationCommand", "TVirelanLoginPacketCommand", {{"ArchiveFileName", Text}}},
            {"TVirelanReplicationCommand",
             "TVirelanLoginPacketCommand",
             {{"ArchiveFileName", Text},
              {"ArchiveGenDate", Moment},
              {"PacketStartPosition", Integer},
              {"PacketEndPosition", Integer},
              {"WholePacketSize", Integer}}},
            {"TVirelanRefreshDataCommand", "TVirelanLoginCommand"},
            {"TVirelanRefreshDataCommand1", "TVirelanRefreshDataCommand"},
            {"TVirelanConfirmActionCommand",
             "TVirelanLoginCommand",
             {{"ActionRequestID", Integer},
              {"NomCheckReason", Identifier},
              {"CheckResult", Boolean},
              {"CentralSyncAction", Identifier},
              {"ResponseText", Text}}},
            {"TVirelanSendFileCommand",
             "TVirelanLoginPacketCommand",
             {{"PacketFileName", Text}, {"StartPosition", Integer}, {"FileSize", Integer}}},
            {"TVirelanDynamicCommand", "TVirelanLoginPacketCommand"},

            {"TVirelanCommandResult",
             "",
             {{"ErrorMessage", Text}, {"NextDataResponseCheckInterval", Integer}}},
            {"TVirelanLoginResult", "TVirelanCommandResult", {}, Customer},
            {"TVirelanLoginPacketResult", "TVirelanLoginResult", Size, Data},
            {"TVirelanLoginCommunicationPacketResult",
             "TVirelanLoginPacketResult",
             {{"TransferSuccessful", Boolean}}},
            {"TVirelanNomActualizationResult",
             "TVirelanLoginCommunicationPacketResult",
             {{"RequestProceeded", Boolean},
              {"RequestProcessError", Text},
              {"ActionRequestID", Integer},
              {"NomObjectType", Identifier},
              {"NomKey", Integer},
              {"CentralSyncAction", Identifier},
              {"NomCheckReason", Identifier}}},
            {"TVirelanPrepareReplicationResult",
             "TVirelanLoginCommunicationPacketResult",
             {{"ArchiveFileName", Text}, {"ReceivedDataSize", Integer}}},
            {"TVirelanReplicationResult",
             "TVirelanLoginCommunicationPacketResult",
             {{"ArchiveFileName", Text},
              {"WholeFileCurrentStreamPosition", Integer},
              {"StartPosition", Integer},
              {"EndPosition", Integer}}},
            {"TVirelanConfirmActionResult", "TVirelanLoginResult"},
            {"TVirelanSendFileResult",
             "TVirelanLoginResult",
             {{"PacketFileName", Text}, {"StartPosition", Integer}, {"IsTransfered", Boolean}}},
            {"TVirelanDynamicResult", "TVirelanLoginCommunicationPacketResult"},
        },
        true);
    return Protocol;
}

TComponent NewPharmacyServerMessage(const QString& Class)
{
    static const QVariantHash Request{{"NomObjectType", "notArticle"},
                                      {"NomObjectActualizationType", "noatInsert"}};
    static const QHash<QString, QVariantHash> Beginnings{
        {"TVirelanNomActualizationCommand", Request},
        {"TVirelanNomActualizationCommand1", Request},
        {"TVirelanNomActualizationResult",
         {{"NomObjectType", "notArticle"},
          {"NomKey", -1},
          {"CentralSyncAction", "csaUnknown"},
          {"NomCheckReason", "ncrNone"}}},
        {"TVirelanConfirmActionCommand",
         {{"CheckResult", true}, {"CentralSyncAction", "csaUnknown"}, {"NomCheckReason", "ncrNone"}}},
        {"TVirelanSendFileCommand", {{"StartPosition", -1}}}};
    return {Class, Beginnings.value(Class)};
}

bool IsCustomerInfoComplete(const TComponent& Login)
{
    const qint64 Size = Login["CustomerInfo"].toByteArray().size();
    return Size > 0 && Size == Login["PrivateProperties"].toLongLong();
}

bool IsDataComplete(const TComponent& Packet)
{
    const qint64 Size = Packet["PacketSize"].toLongLong();
    return Size > 0 && Size == Packet["Data"].toByteArray().size();
}
