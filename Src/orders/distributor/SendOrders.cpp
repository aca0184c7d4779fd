#include "Src/orders/distributor/SendOrders.h"

#include "Library/messages/BusyForm.h"
#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/orders/distributor/AnswerForm.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/SplitOrders.h"

#include <QListWidget>
#include <QScopedValueRollback>

#include <algorithm>
#include <utility>

namespace {

class TSendModeForm : public TForm {
    ACTION(acSendAll, "Изпрати всички заявки", "");
    ACTION(acSendShown, "Изпрати само текущата заявка", "");
    ACTION(acCancel, "Откажи", "Esc");

public:
    TSendModeForm() : TForm("Изберете") { Lay({{acSendAll}, {acSendShown}, {acCancel}}); }

private:
    void acSendAllExecute() { CloseWith(mrAll); }
    void acSendShownExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

// Shows how far the sending of several orders is.
class TSendingForm : public TForm {
public:
    explicit TSendingForm(size_t Orders) : TForm("Информация за процеса")
    {
        setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowStaysOnTopHint);
        Lay({{&FList}});
        for (size_t At = 0; At < Orders; ++At)
            FList.addItem("");
        for (size_t At = 0; At < Orders; ++At)
            Tell(At, "Подготовка за изпращане...");
        resize(620, 460);
        show();
    }

    void Tell(size_t Order, const QString& State)
    {
        FList.item(static_cast<int>(Order))->setText(QString("Заявка No. %1\n%2").arg(Order + 1).arg(State));
        FList.repaint();
    }

private:
    QListWidget FList;
};

// Takes an order that was sent out of the window at once:
// the program may end while the answer is on the screen.
void Leave(TInternetOrder& Order)
{
    Order.Gone.push_back(std::exchange(Order.Orders[Order.Shown], std::make_unique<TOrderLines>()));
    if (Order.Keep)
        Guarded([&] { Order.Keep(); });
}

bool SendShown(TInternetOrder& Order, TOrderChannel& Channel)
{
    const TOrderAnswer Answer = Channel.Send(Order);
    Leave(Order);
    RemoveOrder(Order, Order.Shown);
    Guarded([&] { ShowAnswer(Answer, false); });
    return Order.Orders.size() == 1 && Order.Lines().Count() == 0;
}

struct TOutcomeOfOne {
    QString Failure;
    TOrderAnswer Answer;
};

std::vector<TOutcomeOfOne> SendEach(TInternetOrder& Order, TOrderChannel& Channel)
{
    std::vector<TOutcomeOfOne> Outcomes(Order.Orders.size());
    TSendingForm Progress(Outcomes.size());
    const QScopedValueRollback ToldOnce(Order.IsRebateTold);
    for (size_t At = 0; At < Outcomes.size(); ++At) {
        TOutcomeOfOne& Outcome = Outcomes[At];
        Order.Shown = static_cast<int>(At);
        try {
            if (Order.Lines().Count() > 0) {
                Outcome.Answer = Channel.Send(Order);
                Order.IsRebateTold = true;
                Leave(Order);
            }
            Progress.Tell(At, "Изпратена");
        } catch (const EAbort&) {
            break;
        } catch (const ENoAnswer& Error) { // until this order is settled no other one may go
            Outcome.Failure = Error.Message();
            break;
        } catch (const EError& Error) {
            Outcome.Failure = Error.Message();
            Progress.Tell(At, "Не е изпратена");
        }
    }
    return Outcomes;
}

void ShowOutcomes(const std::vector<TOutcomeOfOne>& Outcomes)
{
    QStringList Failures, Refusals;
    for (size_t At = 0; At < Outcomes.size(); ++At) {
        const TOutcomeOfOne& Outcome = Outcomes[At];
        if (!Outcome.Failure.isEmpty())
            Failures +=
                {QString("ПРОБЛЕМ ПРИ ИЗПРАЩАНЕТО НА ЗАЯВКА No.%1:").arg(At + 1), Outcome.Failure, ""};
        if (!Outcome.Answer.Document.isEmpty())
            Refusals += QStringList{QString("ОТКАЗИ ПО ЗАЯВКА No. %1").arg(At + 1), ""} +
                        Outcome.Answer.Document + QStringList{""};
    }
    if (!Failures.isEmpty())
        ShowError(Failures.join("\r\n"));
    if (!Refusals.isEmpty()) {
        ShowOrderRefusals(Refusals);
        WriteOrdersText(N18Now().toString("yyyyMMddhhmmss") + ".log", Refusals);
    } else if (const auto Sent = std::ranges::find_if(
                   Outcomes, [](const auto& Outcome) { return !Outcome.Answer.Message.isEmpty(); });
               Failures.isEmpty() && Sent != Outcomes.end()) {
        ShowInfo(Sent->Answer.Message);
    }
}

} // namespace

ESendMode AskSendMode()
{
    const int Answer = TSendModeForm().ShowModal();
    return Answer == mrAll ? ESendMode::All : Answer == mrOk ? ESendMode::Shown : ESendMode::GivenUp;
}

void ShowAnswer(const TOrderAnswer& Answer, bool IsProforma)
{
    if (IsProforma)
        ShowProforma(Answer.Document);
    else if (!Answer.Document.isEmpty())
        ShowOrderRefusals(Answer.Document);
    else
        ShowInfo(Answer.Message);
}

bool SendOrders(TInternetOrder& Order, TOrderChannel& Channel, ESendMode Mode)
{
    if (Mode == ESendMode::Shown || Order.Orders.size() == 1)
        return SendShown(Order, Channel);
    const std::vector<TOutcomeOfOne> Outcomes = SendEach(Order, Channel);
    ShowOutcomes(Outcomes);
    RemoveEmptyOrders(Order);
    Order.Shown = 0;
    return Order.Orders.size() == 1 && Order.Lines().Count() == 0;
}
