#pragma once

#include "Src/verification/commands/BgMVOResponse.h"
#include "Src/verification/packs/EMVSInfo.h"

class TDataSet;

// What was asked about each pack, with the answer.

// Inside a unit of work: one that waits to be sent in bulk. Answers its ID.
int AddPendingPackOperation(int PackID, TCommandType Command, TProductState TargetState);

// An earlier command is put off and has to go first: until then the pack's state says nothing of a later one.
bool HasWaitingOperation(int PackID);

// A command that was answered at once. Registers the pack, too; the result is its entry for a line.
TEMVSPackInfo AddEMVSPackOperation(TCommandType Command, const TProductInfo& Product,
                                   TBgMVOServerResponseInfo Reply, const QString& BarcodeText);

// Inside a unit of work: the answer to an operation that has waited.
void UpdatePackOperationFromBulkReply(int PackOperationID, TCommandType Command,
                                      const TBgMVOServerResponseInfo& Reply, int Index);

// A reply as it was kept, with its date, and what had been asked.
struct TStoredReply {
    TCommandType Command = ctNone;
    TBgMVOServerResponseInfo Reply;
};

// Has just the operation's pack, unanswered while it waits; nothing when there is no such operation.
TStoredReply LoadPackOperationResponse(int PackOperationID);

// The packs of a document's line that were refused, and why; a text for each.
QStringList DescribeFailedPacks(const QString& ArticleName, const TEMVSItemInfo& Line);

// As in the columns RESPONSE_INFO.
QByteArray PackResponse(const TBgMVOServerResponseInfo& Reply);
TStoredReply ReadStoredReply(TDataSet& Row, const QString& DateColumn);
