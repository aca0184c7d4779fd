#include "Src/orders/distributor/DistributorServer.h"

#include "Library/exchange/ComponentClient.h"
#include "Platform/files/Files.h"
#include "Platform/forms/Background.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/distributor/Protocol.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QThread>

#include <atomic>

namespace {

// Whether the second server is in use, since the first didn't answer.
std::atomic<bool> IsSecondInUse = false;

// The distributor's number of a pharmacy leaves out the third
// character and what follows the sixth: "12-345" is 12345.
QString ShortPharmacyNo(const QString& No)
{
    return No.size() < 6 ? No : No.left(2) + No.mid(3, 3);
}

QVariantHash Identify(const TOrderingPharmacy& Pharmacy)
{
    return {{"Customer.CompanyName", Pharmacy.Name},
            {"Customer.CompanyAddress", Pharmacy.Address},
            {"Customer.CompanyPhone", Pharmacy.Phone},
            {"Customer.CompanyMOL", Pharmacy.MOL},
            {"Customer.CompanyManagerEGN", Pharmacy.ManagerEGN},
            {"Customer.PharmacyNo", ShortPharmacyNo(Pharmacy.PharmacyNo)},
            {"Customer.CompanyLicence", Pharmacy.Licence},
            {"Customer.CompanyTaxNo", Pharmacy.TaxNo},
            {"Customer.CompanyBulstat", Pharmacy.Bulstat},
            {"Customer.Password", Pharmacy.Password},
            {"Customer.CustomerCode", Pharmacy.CustomerCode}};
}

TDistributorServer::TStatus ToStatus(const TComponent& Reply)
{
    return {.Code = Reply["StatusCode"].toInt(),
            .Description = Reply["StatusDescription"].toString(),
            .RefusalsName = ReceivedFileName(Reply["RefuseFileName"].toString()),
            .Refusals = Reply["RefuseFile"].toStringList()};
}

// The user gave up before the order was on its way.
class EGivenUpBefore : public EAbort {
public:
    bool MayBeDone() const override { return false; }
};

} // namespace

TDistributorAccess ReadDistributorAccess()
{
    const TAppGeneralOptions& Own = *GeneralOptions;
    TDistributorAccess Access{
        .Pharmacy = {.Name = Own.NAME(),
                     .Address = Own.ADDRESS(),
                     .Phone = Own.TEL(),
                     .MOL = Own.MOL(),
                     .ManagerEGN = Own.MANAGER_EGN(),
                     .PharmacyNo = Own.PHARMACY_NO(),
                     .Licence = Own.LICENCE(),
                     .TaxNo = Own.TAX_NO(),
                     .Bulstat = Own.BULSTAT(),
                     .Password = Own.AUTOMATIC_ORDER_PASS().Reveal(),
                     .CustomerCode =
                         GetQueryValue("SELECT PHARMACY_CODE FROM SUPPLIER WHERE STICKER = 'LA'").toInt()},
        .Hosts = {Own.AUTOMATIC_ORDER_ADDRESS().trimmed()},
        .Port = Own.ListenerPort(),
        .ConnectTimeout = AppOptions->TCPClientConnTimeOut(),
        .ReadTimeout = AppOptions->TCPClientCommonReadTimeOut(),
        .RebateTimeout = AppOptions->TCPClientRabatReadTimeOut(),
        .CatalogueTimeout = AppOptions->TCPClientArticleOrvelReadTimeOut(),
        .Attempts = AppOptions->TcpMaxConnAttsCount(),
        .AttemptPause = AppOptions->TcpConnAttsSleepInt(),
        .StatusChecks = AppOptions->TcpMaxStsCodeRfrshAttsCount(),
        .StatusPause = AppOptions->TcpStsCodeRfrshAttsSleepInt(),
    };
    if (const QString Second = Own.AutomaticOrderSecondaryAddress().trimmed(); !Second.isEmpty())
        Access.Hosts += Second;
    if (StartValues.IsOrderMode) {
        Access.Pharmacy.Password = StartValues.SitePassword;
        Access.Pharmacy.CustomerCode = StartValues.SiteID;
    }
    return Access;
}

EAccessDenied::EAccessDenied()
    : ENotDone("Добре дошли в сървъра на КВАРНЕЛ Фарма ЕООД за автоматични заявки.\r\n\r\n"
               "Непозната аптека или грешна парола за достъп до сървъра.\r\n"
               "Нямате право да ползвате сървъра на КВАРНЕЛ Фарма ЕООД за автоматични заявки.\r\n"
               "Моля, свържете се със софтуерният отдел на КВАРНЕЛ Фарма ЕООД, за да получите парола за "
               "достъп до сървъра за автоматични заявки.")
{}

QString ReceivedFileName(const QString& Name)
{
    static const QStringList Known = {"txt", "s$$", "k$$", "avd"};
    const QString Bare = SafeFileName(QString(Name).replace('\\', '/').section('/', -1)).trimmed();
    if (Bare.isEmpty())
        return {};
    return Known.contains(QFileInfo(Bare).suffix().toLower()) ? Bare : Bare + ".txt";
}

TComponent TDistributorServer::Exchange(const QString& Host, const TComponent& Command, int ReadTimeout)
{
    // Receiving files that are handed out once can't be given up. Sending an order can: the server is asked
    // about it later.
    const bool IsOrder = Command.Class == "TSubmitCommandEx";
    const bool IsHandedOut = Command.Class == "TGetDeliveriesCommand";
    TComponentClient Client(DistributorProtocol());
    Client.Host = Host;
    Client.Port = FAccess.Port;
    Client.ConnectTimeout = FAccess.ConnectTimeout;
    Client.ReadTimeout = ReadTimeout > 0 ? ReadTimeout : FAccess.ReadTimeout;
    Client.TotalTimeout = 4 * Client.ReadTimeout;
    Client.MustArrive = IsOrder || IsHandedOut;
    if (OnWaiting)
        Client.OnWaiting = [&](bool IsSent) {
            try {
                OnWaiting(!IsSent || !IsHandedOut);
            } catch (const EAbort&) {
                if (IsSent && IsOrder)
                    throw EError("Изчакването на отговора е прекъснато.");
                throw;
            }
        };
    try {
        const TComponent Reply = Client.Ask(Command, DistributorReplyTo(Command.Class));
        if (!Reply["CustomerAuthorized"].toBool())
            throw EAccessDenied();
        return Reply;
    } catch (const ENotConnected& Error) {
        throw ENotConnected(QString("Грешка при свързването с %1. %2").arg(Host, Error.Message()));
    }
}

// Makes several attempts at each server. It begins with the first one, even if the second answered the last
// time; then one failure is enough to go back to that.
void TDistributorServer::Patiently(const std::function<void(const QString& Host)>& Attempt)
{
    const QString Second = FAccess.Hosts.value(1);
    bool WasSecondInUse = IsSecondInUse.exchange(false) && !Second.isEmpty();
    for (int Made = 0;;) {
        try {
            return Attempt(IsSecondInUse ? Second : FAccess.Hosts.value(0));
        } catch (const EAbort&) {
            throw;
        } catch (const EAccessDenied&) {
            throw;
        } catch (const ENoAnswer&) {
            throw;
        } catch (const EError&) {
            const bool IsUsedUp = ++Made >= FAccess.Attempts;
            if (WasSecondInUse || (IsUsedUp && !IsSecondInUse && !Second.isEmpty())) {
                WasSecondInUse = false;
                IsSecondInUse = true;
                Made = 0;
                Tell("Свързване със сървър 2...");
                continue;
            }
            if (IsUsedUp)
                throw;
        }
        Wait(FAccess.AttemptPause);
        Tell(QString("Опит за свързване (%1)...").arg(Made + 1));
    }
}

TComponent TDistributorServer::Ask(const QString& Command, const QVariantHash& Values, ETimes Times,
                                   int ReadTimeout)
{
    TComponent Asked{Command, Identify(FAccess.Pharmacy)};
    Asked.Values.insert(Values);
    if (Times == ETimes::Once)
        return Exchange(FAccess.Hosts.value(IsSecondInUse ? 1 : 0, FAccess.Hosts.value(0)), Asked,
                        ReadTimeout);
    TComponent Reply;
    Patiently([&](const QString& Host) { Reply = Exchange(Host, Asked, ReadTimeout); });
    return Reply;
}

void TDistributorServer::AskOnly(const QString& Host)
{
    if (FAccess.Hosts.contains(Host))
        FAccess.Hosts = {Host};
}

void TDistributorServer::Wait(int Milliseconds)
{
    QElapsedTimer Waited;
    Waited.start();
    while (Waited.elapsed() < Milliseconds) {
        StopIfNobodyWaits();
        if (OnWaiting)
            OnWaiting(true);
        QThread::msleep(qMin<qint64>(20, Milliseconds));
    }
}

void TDistributorServer::Tell(const QString& Text) const
{
    if (OnStep)
        OnStep(Text);
}

void TDistributorServer::Login()
{
    Tell("Свързване със сървъра за Интернет заявки...");
    Ask("TLoginCommand", {}, ETimes::Patient);
    Tell("Добре дошли в сървъра на КВАРНЕЛ Фарма ЕООД.");
}

TDistributorServer::TStatus TDistributorServer::Status(const QString& OrderName)
{
    const QVariantHash Order{{"OrderName", OrderName}, {"ReturnRefusals", true}};
    TStatus Result = ToStatus(Ask("TStatusCommand", Order, ETimes::Patient));
    // The order may have gone to another server than the one that has answered.
    for (const QString& Host : FAccess.Hosts.size() > 1 ? FAccess.Hosts : QStringList()) {
        if (Result.Code >= 0)
            break;
        TComponent Question{"TStatusCommand", Identify(FAccess.Pharmacy)};
        Question.Values.insert(Order);
        Result = ToStatus(Exchange(Host, Question, 0));
    }
    return Result;
}

TDistributorServer::TStatus TDistributorServer::Submit(const QString& OrderName, const QStringList& Order,
                                                       const std::function<void(const QString& Host)>& Note)
{
    TComponent Command{"TSubmitCommandEx", Identify(FAccess.Pharmacy)};
    Command.Values["AutoOrderFileName"] = OrderName;
    Command.Values["AutoOrderFile"] = Order;
    QString Noted;
    const auto NoteOnce = [&](const QString& Host) {
        if (Note && Noted != Host)
            Note(Host);
        Noted = Host;
    };
    NoteOnce(FAccess.Hosts.value(0)); // when noting fails, no attempt is of use
    TStatus Result;
    const auto SendTo = [&](const QString& Host) {
        NoteOnce(Host);
        TComponent Reply;
        try {
            Reply = Exchange(Host, Command, 0);
        } catch (const EAbort&) {
            throw;
        } catch (const EError& Error) {
            if (!Error.MayBeDone())
                throw;
            try {
                Result = SettleStatus(Host, OrderName);
            } catch (const EAbort&) {
                throw ENoAnswer("Прекъснахте, преди сървърът да потвърди заявката, и той може да я има.\r\n"
                                "Изпратете я отново по-късно: програмата първо ще провери дали е получена.");
            }
            if (Result.Code < 0) // the order never came
                throw ENotDone("Грешка: " + Error.Message());
            return;
        }
        if (!Reply["isOrderAccepted"].toBool())
            throw ERefused("Заявката не беше приета поради възникнала грешка!\r\n" +
                           Reply["ErrorMessage"].toString());
        Result = ToStatus(Reply);
        Result.Code = 1;
    };
    try {
        Patiently(SendTo);
    } catch (const EAbort&) {
        throw EGivenUpBefore();
    }
    return Result;
}

// Asks the server that got the order what has become of it.
TDistributorServer::TStatus TDistributorServer::SettleStatus(const QString& Host, const QString& OrderName)
{
    TComponent Question{"TStatusCommand", Identify(FAccess.Pharmacy)};
    Question.Values["OrderName"] = OrderName;
    Question.Values["ReturnRefusals"] = true;
    for (int Checks = 0, Failures = 0;;) {
        TStatus Status;
        try {
            Status = ToStatus(Exchange(Host, Question, 0));
        } catch (const EAbort&) {
            throw;
        } catch (const EError& Error) {
            if (++Failures < FAccess.Attempts) {
                Wait(FAccess.AttemptPause);
                Tell(QString("Опит за свързване (%1)...").arg(Failures + 1));
                continue;
            }
            if (!OnStatusUnknown || !OnStatusUnknown())
                throw ENoAnswer("Няма отговор дали заявката е получена. " + Error.Message());
            Failures = 0;
            continue;
        }
        if (Status.Code != 0 || ++Checks >= FAccess.StatusChecks)
            return Status;
        Wait(FAccess.StatusPause);
        Tell(QString("Опит за проверка на статус (%1)...").arg(Checks + 1));
    }
}

TDistributorServer::TDocument TDistributorServer::Proforma(const QString& OrderName, const QStringList& Order)
{
    const TComponent Reply =
        Ask("TSubmitProformaCommandEx", {{"AutoOrderFileName", OrderName}, {"AutoOrderFile", Order}},
            ETimes::Patient);
    if (!Reply["isOrderAccepted"].toBool())
        throw ERefused("Заявката за проформа фактура не беше приета!\r\n" + Reply["ErrorMessage"].toString());
    TDocument Document{ReceivedFileName(Reply["RefuseFileName"].toString()),
                       Reply["RefuseFile"].toStringList()};
    if (Document.Lines.isEmpty())
        throw EError("Непозната грешка! Моля, свържете се със софтуерния отдел на КВАРНЕЛ Фарма ЕООД!");
    return Document;
}

TDistributorServer::TDueRebate TDistributorServer::Rebate(QDate From, QDate To)
{
    const TComponent Reply = Ask("TGetRabatCommandEx", {{"StartDate", From}, {"EndDate", To}},
                                 ETimes::Patient, FAccess.RebateTimeout);
    return {Reply["DueRabatValue"].value<Currency>(), Reply["DueRabatValuePharmacyGroup"].value<Currency>(),
            Reply["isAllowed"].toBool()};
}

TDistributorServer::TTurnover TDistributorServer::Turnover(QDate From, QDate To)
{
    const TComponent Reply = Ask("TAutoOrderReportCommand", {{"StartDate", From}, {"EndDate", To}});
    return {Reply["TotalTurnOver"].value<Currency>(), Reply["ETotalTurnOver"].value<Currency>()};
}

TDistributorServer::TTerms TDistributorServer::Terms()
{
    const TComponent Reply = Ask("TRoutesCommand2");
    const auto TermsOf = [&](const QString& Store) {
        return TStoreTerms{Reply[Store + "DaysOfPayment"].toInt(),
                           EDiscount(Reply[Store + "DiscountMethod"].toInt())};
    };
    return {.Routes = Reply["Routes"].toStringList(), .FreeSale = TermsOf(""), .Fund = TermsOf("NZOK")};
}

QStringList TDistributorServer::Available(const QStringList& Codes, const QList<int>& Quantities)
{
    QStringList Texts;
    for (const int Quantity : Quantities)
        Texts += QString::number(Quantity);
    const TComponent Reply =
        Ask("TAvailableCommand", {{"Articles", Codes.join(',') + '|' + Texts.join(',')}});
    return Reply["Articles"].toString().split(',', Qt::SkipEmptyParts);
}

QStringList TDistributorServer::DeliveredToday()
{
    return Ask("TTodayDeliveryCommand")["ArticleIDs"].toString().split(',', Qt::SkipEmptyParts);
}

std::vector<TDistributorServer::TDocument> TDistributorServer::Deliveries()
{
    std::vector<TDocument> Files;
    for (const QVariant& Item : Ask("TGetDeliveriesCommand")["Deliveries"].toList()) {
        const QVariantHash File = Item.toHash();
        const QString Name = ReceivedFileName(File["AutoDeliveryFileName"].toString());
        const QString Unnamed = QDateTime::currentDateTime().toString("'delivery-'yyyyMMddHHmmss'-'") +
                                QString::number(Files.size() + 1) + ".txt";
        Files.push_back({Name.isEmpty() ? Unnamed : Name, File["AutoDeliveryFile"].toStringList()});
    }
    return Files;
}
