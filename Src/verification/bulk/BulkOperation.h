#pragma once

#include "Src/verification/packs/PackOperations.h"

#include <optional>

// How far a bulk request has come. The numbers are stored.
enum TBulkState {
    bkRegistered,
    bkNotSent, // no connection
    bkRefused,
    bkPollFailed,
    bkProcessing,
    bkNotFound, // the results have expired
    bkResults,
    bkCancelled
};

// One request about many packs, on record from before it is sent. It is a deferred operation from the start,
// held by this workstation, so that it is sent by one of them at a time and outlives a power cut. When its
// first try brings the results, that entry goes again.
class TBulkOperation {
public:
    // Of packs in hand.
    static TBulkOperation Register(TCommandType Command, TProductState State,
                                   const QList<TProductInfo>& Products);
    // Of the packs of a saved document that have neither an answer nor a request; nothing when there are
    // none. Issue documents name what their packs shall become.
    static std::optional<TBulkOperation> RegisterPending(TPackDocument Document, int DocumentID,
                                                         TProductState TargetState = psUnknown);
    // The same for what this workstation had saved when its program was stopped.
    static void DeferLeftBehind();
    // Nothing when another workstation holds it or has completed it, or when it has to wait.
    static std::optional<TBulkOperation> TakeDeferred(int DeferredID);

    // Does an earlier command about one of its packs still wait? That one has to go first.
    bool HasToWait() const;

    int ID() const { return FID; }
    TCommandType Command() const { return FCommand; }
    TProductState ProductsState() const { return FProductsState; }

    // The packs; once they were accepted, also where their results will be; at last the results.
    const TBgMVOServerResponseInfo& Reply() const { return FReply; }

    // The keys of packs about which a command went out whose answer is lost.
    const QSet<QStringList>& Doubtful() const { return FDoubtful; }

    void Store(TBulkState State, const TBgMVOServerResponseInfo& Reply, bool IsAnswerLost = false);
    void Defer(); // without results, for any workstation to complete

private:
    TBulkOperation(TCommandType Command, TProductState State) : FCommand(Command), FProductsState(State) {}

    std::unique_ptr<TQuery> OpenPacks(const QString& Condition = {}) const; // for PackOfRow
    void FindDoubtful();
    void LeaveOutDeletedLines();
    void SetLostAnswer(bool IsLost) const;
    void Insert(TPackDocument Document, int DocumentID, const QList<int>& PackOperations);
    void StoreResults(const TBgMVOServerResponseInfo& Results) const;

    int FID = -1;
    int FDeferredID = -1;
    bool FWasDeferred = false;
    TCommandType FCommand;
    TProductState FProductsState;
    TBgMVOServerResponseInfo FReply;
    QSet<QStringList> FDoubtful;
};

TStoredReply LoadBulkOperationResponse(int BulkOperationID);

// Those that are older than a day are given up first: they stay without a date of processing.
int CountPendingOfflineBulkOperations();
