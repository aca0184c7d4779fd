#include "Src/verification/bulk/BulkWorker.h"

#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"

#include <QScopeGuard>

namespace {

constexpr int MaxPolls = 50;

} // namespace

TBgMVOBulkWorker::TBgMVOBulkWorker(const TBulkOperation& Operation)
    : FOperation(Operation), FProductsState(Operation.ProductsState()), FReply(Operation.Reply())
{
    FClient.Gateway.WhileWaiting = TWhileWaiting::Block;
    FClient.Gateway.OnWaiting = [this] {
        if (FCancel.available() > 0)
            throw EError("Операцията е прекъсната.");
    };
    const auto End = [this] {
        if (!FHasResults)
            Guarded([this] { FOperation.Defer(); });
        if (OnEnd)
            OnEnd();
    };
    connect(this, &QThread::finished, this, [=, this] { CallSoon(this, End); });
}

TBgMVOBulkWorker::~TBgMVOBulkWorker()
{
    Cancel();
    requestInterruption(); // nobody hears what it still tells
    wait();
}

void TBgMVOBulkWorker::run()
{
    if (!FReply.ResponseLocation.isEmpty())
        Tell(bkRegistered, "Проверка на резултати...");
    else if (!Send())
        return;
    for (int Number = 1; Number <= MaxPolls; ++Number) {
        if (FCancel.tryAcquire(1, GatewayTimes.BulkPoll))
            return Tell(bkCancelled, "Операцията е прекъсната.");
        if (!Poll(Number))
            return;
    }
}

// Finds packs with which a lost request has done already what it should: they aren't sent again.
void TBgMVOBulkWorker::FindDone()
{
    if (FProductsState == psUnknown)
        return;
    for (TBgMVOPackOperationInfo& Pack : FReply.Operations)
        if (!Pack.IsAnswered() && FOperation.Doubtful().contains(Pack.Product.Key()))
            if (const auto Done = FClient.FindDone(Pack.Product, FProductsState))
                Pack = Done->Operations.front();
}

bool TBgMVOBulkWorker::Send()
{
    TBgMVOServerResponseInfo Reply;
    try {
        FindDone();
        QList<TProductInfo> Left;
        for (const TBgMVOPackOperationInfo& Pack : FReply.Operations)
            if (!Pack.IsAnswered())
                Left.append(Pack.Product);
        if (Left.isEmpty()) {
            Tell(bkResults, "Получени резултати.");
            return false;
        }
        FIsAnswerLost = FProductsState != psUnknown; // unless an answer comes
        Reply = FClient.PostBulk(Left, FProductsState);
        FIsAnswerLost = false;
    } catch (const EError& Error) {
        FIsAnswerLost = FIsAnswerLost && Error.MayBeDone();
        Tell(bkNotSent, "Грешка при свързването : " + Error.Message());
        return false;
    }
    const int Status = Reply.Operations.isEmpty() ? 0 : Reply.StatusCode;
    if (Status != 202 || Reply.ResponseLocation.isEmpty()) {
        Tell(bkRefused, "Грешка при изпращането на данни за пакетна команда. " + QString::number(Status));
        return false;
    }

    // That the request was accepted says nothing of its packs: they stay unanswered. The place of the results
    // is on record from now on, and nobody sends the packs again.
    FReply.ResponseLocation = Reply.ResponseLocation;
    FReply.GeneralOperationCodeInfo = Reply.GeneralOperationCodeInfo;
    FReply.Operations.front().Eta = Reply.Operations.front().Eta;
    FReply.Operations.front().Expires = Reply.Operations.front().Expires;
    Tell(bkRegistered, "Проверка на резултати...");
    return true;
}

bool TBgMVOBulkWorker::Poll(int Number)
{
    const QString Counted = QString(" ( %1 )").arg(Number);
    TBgMVOServerResponseInfo Reply;
    try {
        Reply = FClient.GetBulkResults(FReply.ResponseLocation);
    } catch (const EError& Error) {
        Tell(bkPollFailed, "Грешка при свързването : " + Error.Message() + Counted);
        return true;
    }
    if (Reply.StatusCode == 404) { // then only the packs themselves can tell what was done
        FReply.ResponseLocation.clear();
        FIsAnswerLost = FProductsState != psUnknown;
        Tell(bkNotFound, "Няма намерени резултати. Валидността на резултатите вероятно е изтекла.");
        return false;
    }
    if (Reply.StatusCode != 200 || Reply.Operations.isEmpty()) {
        Tell(bkProcessing, "Заявката все още се обработва." + Counted);
        return true;
    }

    // A pack that the results pass over stays in sight, with the answer that it had before or with none.
    QSet<QStringList> Answered;
    for (const TProductInfo& Pack : Reply.Products())
        Answered.insert(Pack.Key());
    for (const TBgMVOPackOperationInfo& Sent : FReply.Operations) {
        if (Answered.contains(Sent.Product.Key()))
            continue;
        Reply.AddUnanswered(Sent.Product);
        if (Sent.IsAnswered())
            Reply.Operations.last() = Sent;
    }
    if (Reply.ResponseLocation.isEmpty())
        Reply.ResponseLocation = FReply.ResponseLocation;
    FReply = Reply;
    Tell(bkResults, "Получени резултати.");
    return false;
}

// Returns when the step is stored: until then the main thread reads the reply.
void TBgMVOBulkWorker::Tell(TBulkState State, const QString& Text)
{
    const auto Stored = std::make_shared<QSemaphore>();
    CallSoon(this, [=, this] {
        const auto GoOn = qScopeGuard([&] { Stored->release(); });
        FOperation.Store(State, FReply, FIsAnswerLost);
        FHasResults = State == bkResults;
        if (OnStatus)
            OnStatus(State, Text);
    });
    while (!isInterruptionRequested() && !Stored->tryAcquire(1, 50)) {
    }
}
