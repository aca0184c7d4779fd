#pragma once

#include "Src/verification/bulk/BulkOperation.h"
#include "Src/verification/commands/BgMVOClient.h"

#include <QSemaphore>
#include <QThread>

// Carries a bulk operation through, in a thread of its own: sends the packs, unless they were accepted
// before, and asks for the results until they are there. Each step is stored and told in the main thread;
// whatever ends without results is deferred.
class TBgMVOBulkWorker : public QThread {
    Q_OBJECT

public:
    explicit TBgMVOBulkWorker(const TBulkOperation& Operation);
    ~TBgMVOBulkWorker() override;

    std::function<void(TBulkState State, const QString& Text)> OnStatus;
    std::function<void()> OnEnd;

    void Cancel() { FCancel.release(); } // returns at once
    bool HasResults() const { return FHasResults; }
    const TBulkOperation& Operation() const { return FOperation; }

private:
    void run() override;
    void FindDone();
    bool Send();
    bool Poll(int Number); // false when there is nothing more to ask
    void Tell(TBulkState State, const QString& Text);

    // used by the main thread
    TBulkOperation FOperation;
    bool FHasResults = false;

    // used by the worker
    TBgMVOClient FClient;
    const TProductState FProductsState;
    TBgMVOServerResponseInfo FReply;
    bool FIsAnswerLost = false;

    QSemaphore FCancel;
};
