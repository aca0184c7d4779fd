#pragma once

#include "Src/verification/commands/BgMVOResponse.h"
#include "Src/verification/packs/EMVSInfo.h"

class TDataSet;

// What was asked about each pack, with the answer.

// Call it inside a unit of work. Adds an operation that waits to be sent in bulk, and answers its ID.
int AddPendingPackOperation(int PackID, TCommandType Command, TProductState TargetState);

// Whether an earlier command is put off and has to go first:
// until then the pack's state says nothing of a later one.
bool HasWaitingOperation(int PackID);

// Stores a command that was answered at once, and registers
// the pack. The result is the pack's entry for a line.
TEMVSPackInfo AddEMVSPackOperation(TCommandType Command, const TProductInfo& Product,
                                   TBgMVOServerResponseInfo Reply, const QString& BarcodeText);

// Call it inside a unit of work. Stores the answer to an operation that has waited.
void UpdatePackOperationFromBulkReply(int PackOperationID, TCommandType Command,
                                      const TBgMVOServerResponseInfo& Reply, int Index);

// A reply as it was kept, with its date, and what had been asked.
struct TStoredReply {
    TCommandType Command = ctNone;
    TBgMVOServerResponseInfo Reply;
};

// The reply has just the operation's pack, which is unanswered while the operation waits. Empty when there is
// no such operation.
TStoredReply LoadPackOperationResponse(int PackOperationID);

// The packs of a document's line that were refused, and why; a text for each.
QStringList DescribeFailedPacks(const QString& ArticleName, const TEMVSItemInfo& Line);

// These write and read the columns RESPONSE_INFO.
QByteArray PackResponse(const TBgMVOServerResponseInfo& Reply);
TStoredReply ReadStoredReply(TDataSet& Row, const QString& DateColumn);
