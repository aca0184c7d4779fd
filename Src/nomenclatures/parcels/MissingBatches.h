#pragma once

#include "Src/shared-ui/lists/GUIGenerator.h"

// The article's parcel of this number, or without one that of this expiry; a new one when there is none. It
// takes the expiry. Inside a unit of work.
int FindOrCreateParcel(int ArticleID, const QString& No, const QDate& Expiry);
// Of that batch; invalid when nobody has entered it.
QDate KnownExpiry(int ArticleID, const QString& No, int ExceptParcelID = -1);
// A parcel that takes over the goods of a blocked one is blocked, too.
void KeepBlocked(int OldParcelID, int NewParcelID);

// Lots of which nobody has entered the batch, for who may change deliveries to fill in at once. Whoever
// reports the lots fills the Rows; what else he shows of each stands before the rest.
class TMissingBatches : public TGUIGenerator {
public:
    TMissingBatches(const QString& Key, bool ReadOnly, TFieldDefs Fields = {}, TGridColumns Columns = {});

    void AddLot(int DeliveryItemID, const QVariantList& Before = {});
    void Execute();

private:
    void StoreBatch();

    const bool FReadOnly;
};
