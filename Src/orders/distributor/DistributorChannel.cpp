#include "Src/orders/distributor/DistributorChannel.h"

#include "Platform/values/CodePages.h"
#include "Src/core/CommandLine.h"
#include "Src/core/DeliveryFiles.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/distributor/AnswerForm.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/DistributorTalk.h"
#include "Src/orders/distributor/Routes.h"
#include "Src/orders/services/SentServiceOrders.h"

#include <QDir>

#include <algorithm>

namespace {

const QString SentSuccessfully =
    "Заявката е изпратена успешно и вече се обработва от манипулантите на КВАРНЕЛ Фарма ЕООД.\r\n"
    "Ще получите файл за автоматично завеждане, когато манипулантите приключат с обработката.\r\n"
    "Използвайте команда \"Проверка за изпълнена 'Заявка за доставка по Интернет'\"";

const char WillConnect[] =
    "Файлът \"%1\" за Интернет заявка беше създаден успешно. Програмата ще се свърже със сървъра за Интернет "
    "заявки на КВАРНЕЛ Фарма ЕООД.\r\n\r\nМоля свържете се с Интернет!";

// Makes an answer of the order's status. The distributor has the order by then, so failures to store refusals
// are only told: they must not make it go again.
TOrderAnswer TakeStatus(const QString& OrderName, const TDistributorServer::TStatus& Status)
{
    TOrderAnswer Answer;
    for (const QString& Refusal : Status.Refusals)
        Answer.Document += DecodeRefusals(ToWin1251(Refusal));
    Answer.Message = Status.Code != 0
                         ? SentSuccessfully
                         : "Поръчката все още се обработва от сървъра за автоматични заявки. \r\n"
                           "Моля, проверете по-късно нейния статус.\r\nИме на файл: " +
                               OrderName;
    try {
        if (!Status.Description.isEmpty())
            WriteOrdersText(CompanionOf(OrderName, "_STATUS.TXT"), {Status.Description});
        if (!Status.Refusals.isEmpty()) {
            const QString Name =
                Status.RefusalsName.isEmpty() ? CompanionOf(OrderName, "_OTKAZI.TXT") : Status.RefusalsName;
            WriteOrdersText(Name, Status.Refusals);
            Answer.FileName = OrderFilePath(Name);
        }
    } catch (const EError& Error) {
        Answer.Message += "\r\n\r\nОтказите не бяха записани. " + Error.Message();
    }
    return Answer;
}

void AwaitDeliveryFiles()
{
    AppOptions->SetAutoOrderFilesCheckNo(1);
    if (DeliveryFilesWatch && !StartValues.IsOrderMode)
        DeliveryFilesWatch->StartAutoDeliveryFilesChecker();
}

// Finds the order that went as this file, by its lines: some may have changed since.
int FindFiled(const std::vector<TFiledLine>& Filed, const TInternetOrder& Order)
{
    const auto Known = [&](const std::unique_ptr<TOrderLines>& Lines) {
        return std::ranges::count_if(
            Filed, [&](const TFiledLine& Line) { return Lines->FindCode(Line.Code) != nullptr; });
    };
    return static_cast<int>(std::ranges::max_element(Order.Orders, {}, Known) - Order.Orders.begin());
}

} // namespace

std::vector<TTour> TDistributorChannel::Tours(const TInternetOrder& Order)
{
    return PlanTours(ReadDistributorTerms().Routes, ReadTourRules(), N18Date());
}

std::vector<TEarlierLine> TDistributorChannel::OrderedToday(const TInternetOrder& Order)
{
    std::vector<TEarlierLine> Ordered = ReadOrderedToday(Order.Params.Store, Order.UnderWay);
    if (!StartValues.IsOrderMode) // the distributor has an ordering service, too
        std::ranges::copy(ReadServiceOrdersOfToday(Order), std::back_inserter(Ordered));
    return Ordered;
}

QStringList TDistributorChannel::DeliveredRefusals()
{
    return TDistributorTalk("Получаване на данни...").Server.DeliveredToday();
}

// The lines of the file. When goods are paid out of a rebate, the user is first told how much that is.
QStringList TDistributorChannel::Records(const TInternetOrder& Order)
{
    if (Order.DueRebate && !Order.IsRebateTold) {
        TDistributorServer::TDueRebate Rebate;
        try {
            TDistributorTalk Talk("Проверка на дължимия рабат...");
            Talk.Server.Login();
            Rebate = Talk.Server.Rebate(Order.DueRebate->From.date(), Order.DueRebate->To.date());
        } catch (const EAbort&) {
            throw;
        } catch (const EError& Error) {
            throw EError("Грешка при осъществяване на проверката за рабат!\r\n" + Error.Message());
        }
        const QString Limit = "ПРЕДУПРЕЖДЕНИЕ:\r\nОбщата сума за поръчаните стоки не трябва да надхвърля "
                              "стойността на дължимия рабат - %m!\r\n"
                              "В противен случай те ще бъдат ограничени до тази стойност.";
        if (ShowWarning(Format(Limit, {Rebate.Own}), mbOK | mbCancel) != mrOk)
            throw EAbort();
    }
    return OrderRecords(Order, ReadDistributorAccess().Pharmacy);
}

TOrderAnswer TDistributorChannel::Send(TInternetOrder& Order)
{
    if (Order.IsProforma)
        return AskProforma(Order);
    if (const auto Answer = Settle(Order); Answer && Order.Lines().Count() == 0)
        return *Answer;
    const QStringList Lines = Records(Order);
    const QString Name = NewOrderFileName(Order.Params.Store);
    WriteOrdersText(Name, Lines);
    TDistributorServer::TStatus Status;
    try {
        if (Order.Orders.size() == 1 && !Confirm(QString(WillConnect).arg(OrderFilePath(Name))))
            throw EAbort();
        TDistributorTalk Talk("Свързване със сървъра за Интернет заявки...");
        Talk.Server.Login();
        AppOptions->SetAutomaticOrderFileNo((AppOptions->AutomaticOrderFileNo() + 1) % 100);
        Status =
            Talk.Server.Submit(Name, Lines, [&](const QString& Host) { Order.NoteUnderWay(Name, Host); });
    } catch (const EError& Failure) {
        if (Order.UnderWay.isEmpty() || !Failure.MayBeDone()) {
            QFile::remove(OrderFilePath(Name));
            Order.ForgetUnderWay();
        }
        throw;
    }
    AwaitDeliveryFiles();
    Order.UnderWay.clear();
    return TakeStatus(Name, Status);
}

static TDistributorServer::TStatus AskStatus(const TInternetOrder& Order)
{
    TDistributorTalk Talk("Проверка на статус...");
    Talk.Server.AskOnly(Order.SentTo);
    try {
        Talk.Server.Login();
        return Talk.Server.Status(Order.UnderWay);
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw ENoAnswer(
            "Заявката вече е изпращана, и само сървърът, на който е изпратена, може да каже дали я има. "
            "Той не отговаря. Опитайте по-късно или попитайте КВАРНЕЛ.\r\n\r\n" +
            Error.Message());
    }
}

std::optional<TOrderAnswer> TDistributorChannel::Settle(TInternetOrder& Order)
{
    const QString Name = Order.UnderWay;
    if (Name.isEmpty())
        return {};
    const TDistributorServer::TStatus Status = AskStatus(Order);
    if (Status.Code < 0) {
        if (!Order.SentTo.isEmpty() && !ReadDistributorAccess().Hosts.contains(Order.SentTo) &&
            !ConfirmWithCare(
                "Заявката е изпращана на сървър " + Order.SentTo +
                ", който вече не е в настройките, а сегашният не я познава. Попитайте КВАРНЕЛ дали "
                "я има.\r\n\r\nЖелаете ли да я изпратите отново?"))
            throw EAbort();
        QFile::remove(OrderFilePath(Name));
        Order.ForgetUnderWay();
        return {};
    }
    AwaitDeliveryFiles();
    const TOrderAnswer Answer = TakeStatus(Name, Status);
    const bool IsFiled = QFile::exists(OrderFilePath(Name));
    const std::vector<TFiledLine> Filed = IsFiled ? ReadOrderFile(Name) : std::vector<TFiledLine>();
    const int Index = FindFiled(Filed, Order);
    for (const TFiledLine& Line : Filed)
        Order.Orders[Index]->TakeOff(Line.Code, Line.Ordered);
    Order.ForgetUnderWay();
    if (IsFiled && Order.Lines().Count() == 0)
        return Answer;
    // The caller only learns that the order had come before, so its refusals are shown here.
    if (!Answer.Document.isEmpty())
        ShowOrderRefusals(Answer.Document);
    const QString HasIt = "Сървърът е получил заявката при предишното изпращане, като файл " + Name;
    if (!IsFiled)
        throw ERefused(HasIt +
                       ", но този файл е изтрит.\r\nПреди да изпратите отново, махнете от прозореца онова, "
                       "което вече е заявено.");
    if (Index != Order.Shown)
        return Answer;
    throw ERefused(HasIt + ".\r\nВ прозореца остава само онова, което е добавено след това. "
                           "Изпратете го отново, ако е нужно.");
}

TOrderAnswer TDistributorChannel::AskProforma(const TInternetOrder& Order)
{
    const QStringList Lines = Records(Order);
    TDistributorTalk Talk("Свързване със сървъра за Интернет заявки...");
    Talk.Server.Login();
    const auto Document = Talk.Server.Proforma(NewOrderFileName(Order.Params.Store, true), Lines);
    TOrderAnswer Answer;
    Answer.FileName = Document.Name;
    Answer.Document = Document.Lines;
    return Answer;
}
