#include "Src/partners/older-card/OlderServer.h"

#include "Library/exchange/ComponentClient.h"
#include "Library/exchange/SizedPacking.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QBuffer>

namespace {

QByteArray DescribePharmacy()
{
    QBuffer Block;
    Block.open(QIODevice::ReadWrite);
    StringsToCompressedStream(Block, {"PharmacyCode=" + GeneralOptions->PfizerPharmacyCode(),
                                      "PharmacyChainCode=" + GeneralOptions->PfizerPharmacyChainCode(),
                                      "PharmacyPass=" + GeneralOptions->PfizerPharmacyPass().Reveal()});
    return Block.data();
}

bool IsAuthorized(QByteArray Block)
{
    QBuffer Stream(&Block);
    Stream.open(QIODevice::ReadOnly);
    try {
        for (const QString& Line : CompressedStreamToStrings(Stream))
            if (Line.section('=', 0, 0).compare("CustomerAuthorized", Qt::CaseInsensitive) == 0)
                return Line.section('=', 1).trimmed().toInt() == 1;
    } catch (const EError&) {
    }
    return false;
}

} // namespace

const TComponentProtocol& OlderProgrammeProtocol()
{
    using enum TComponentKind;
    static const std::vector<TComponentProperty> Customer{{"CustomerInfo", Bytes},
                                                          {"PrivateProperties", Integer}},
        Period{{"StartDate", Moment}, {"EndDate", Moment}};
    static const TComponentProtocol Protocol({
        {"TPfizerServerCommand", ""},
        {"TPfizerServerLoginCommand", "TPfizerServerCommand", {}, Customer},
        {"TPfizerServerLoginPacketCommand",
         "TPfizerServerLoginCommand",
         {{"PacketSize", Integer}},
         {{"Data", Bytes}}},
        {"TPfizerGetNomDataCommand", "TPfizerServerLoginCommand"},
        {"TPfizerGetBlockedDataCommand", "TPfizerServerLoginCommand"},
        {"TPfizerGetQuantityLimitsDataCommand", "TPfizerServerLoginCommand"},
        {"TPfizerUpdateNomConfirmCommand", "TPfizerServerLoginCommand", {{"UpdateDate", Moment}}},
        {"TPfizerReportPeriodCheckCommand", "TPfizerServerLoginCommand"},
        {"TPfizerSendReportCommand", "TPfizerServerLoginPacketCommand", Period},

        {"TPfizerServerCommandResult", "", {{"ErrorMessage", Text}}},
        {"TPfizerServerLoginResult", "TPfizerServerCommandResult", {}, Customer},
        {"TPfizerServerLoginPacketResult",
         "TPfizerServerLoginResult",
         {{"PacketSize", Integer}},
         {{"Data", Bytes}}},
        {"TPfizerGetNomDataResult", "TPfizerServerLoginPacketResult"},
        {"TPfizerGetBlockedDataResult", "TPfizerServerLoginPacketResult"},
        {"TPfizerGetQuantityLimitsDataResult", "TPfizerServerLoginPacketResult"},
        {"TPfizerUpdateNomConfirmResult", "TPfizerServerLoginResult", {{"ConfirmAccepted", Boolean}}},
        {"TPfizerSendReportResult",
         "TPfizerServerLoginResult",
         {{"ReportAccepted", Boolean}, {"ReportServerDate", Moment}}},
        {"TPfizerReportPeriodCheckResult",
         "TPfizerServerLoginResult",
         {{"MustSendReport", Boolean}, {"StartDate", Moment}, {"EndDate", Moment}}},
    });
    return Protocol;
}

TComponent TOlderProgrammeServer::Ask(const QString& Operation, const QVariantHash& Values,
                                      bool NeedsWholeBlock) const
{
    TComponentClient Client(OlderProgrammeProtocol());
    Client.Host = GeneralOptions->PfizerServerAddress().trimmed();
    Client.Port = Port;
    Client.ConnectTimeout = AppOptions->TCPClientConnTimeOut();
    Client.TotalTimeout = 4 * Client.ReadTimeout;
    Client.OnWaiting = [this](bool) { FWait.Pulse(); };
    TComponent Command{"TPfizer" + Operation + "Command", Values};
    const QByteArray Pharmacy = DescribePharmacy();
    Command.Values["CustomerInfo"] = Pharmacy;
    Command.Values["PrivateProperties"] = Pharmacy.size();

    TComponent Reply;
    try {
        Reply = Client.Ask(Command, "TPfizer" + Operation + "Result");
    } catch (const ENotConnected& Error) {
        throw ENotDone(Format("Грешка при свързването с %s. \r\n%s", {Client.Host, Error.Message()}));
    }
    const QByteArray Block = Reply["CustomerInfo"].toByteArray();
    if (NeedsWholeBlock && (Block.isEmpty() || Block.size() != Reply["PrivateProperties"].toLongLong()))
        throw EError("Грешка при получаване на данни за достъпа от сървъра!");
    if (const QString Error = Reply["ErrorMessage"].toString(); !Error.isEmpty())
        throw EError(Error);
    if (!IsAuthorized(Block))
        throw EError("Непозната аптека или грешна парола за достъп до сървъра!");
    return Reply;
}

void TOlderProgrammeServer::Login() const
{
    Ask("ServerLogin", {}, true);
}

QString TOlderProgrammeServer::Download(const QString& List) const
{
    QByteArray Packed = Ask("Get" + List + "Data", {}, true)["Data"].toByteArray();
    QBuffer Source(&Packed), Target;
    Source.open(QIODevice::ReadOnly);
    Target.open(QIODevice::WriteOnly);
    DecompressStreamSized(Source, Target);
    return FromWin1251(Target.data());
}

void TOlderProgrammeServer::ConfirmUpdate(const QDateTime& Moment) const
{
    if (!Ask("UpdateNomConfirm", {{"UpdateDate", Moment}})["ConfirmAccepted"].toBool())
        throw EError("Грешка при маркиране на дата на актуализацията!");
}

std::optional<TOlderProgrammeServer::TPeriod> TOlderProgrammeServer::DueReport() const
{
    const TComponent Reply = Ask("ReportPeriodCheck");
    if (!Reply["MustSendReport"].toBool())
        return {};
    return TPeriod{Reply["StartDate"].toDateTime(), Reply["EndDate"].toDateTime()};
}

QDateTime TOlderProgrammeServer::SendReport(const TPeriod& Period, const QString& Text) const
{
    QByteArray Bytes = ToWin1251(Text);
    QBuffer Source(&Bytes), Packed;
    Source.open(QIODevice::ReadOnly);
    Packed.open(QIODevice::WriteOnly);
    CompressStreamSized(Source, Packed);
    const TComponent Reply =
        Ask("SendReport", {{"StartDate", Period.Start}, {"EndDate", Period.End}, {"Data", Packed.data()}});
    if (!Reply["ReportAccepted"].toBool())
        throw EError("Грешка при приемане на репорта!");
    return Reply["ReportServerDate"].toDateTime();
}
