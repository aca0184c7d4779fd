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
// held by this workstation, so that only one workstation sends it at a time and it outlives a power cut. When
// the first try brings the results, it is no longer listed as deferred.
class TBulkOperation {
public:
    // Registers a command about packs in hand.
    static TBulkOperation Register(TCommandType Command, TProductState State,
                                   const QList<TProductInfo>& Products);
    // Registers the packs of a saved document that have neither an answer nor a request; nothing when there
    // are none. Issue documents name what their packs shall become.
    static std::optional<TBulkOperation> RegisterPending(TPackDocument Document, int DocumentID,
                                                         TProductState TargetState = psUnknown);
    // Does the same for documents that this workstation had saved when its program was stopped.
    static void DeferLeftBehind();
    // Nothing when another workstation holds the operation or has completed it, or when it has to wait.
    static std::optional<TBulkOperation> TakeDeferred(int DeferredID);

    // Does an earlier command about one of its packs still wait? That one has to go first.
    bool HasToWait() const;

    int ID() const { return FID; }
    TCommandType Command() const { return FCommand; }
    TProductState ProductsState() const { return FProductsState; }

    // The reply has only the packs at first. Once they were accepted, it also tells where their results will
    // be, and in the end it has the results.
    const TBgMVOServerResponseInfo& Reply() const { return FReply; }

    // The keys of packs about which a command went out whose answer is lost.
    const QSet<QStringList>& Doubtful() const { return FDoubtful; }

    void Store(TBulkState State, const TBgMVOServerResponseInfo& Reply, bool IsAnswerLost = false);
    void Defer(); // leaves it without results, for any workstation to complete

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

// Gives up requests that are older than a day, which then have no date of processing, and counts the others.
int CountPendingOfflineBulkOperations();
