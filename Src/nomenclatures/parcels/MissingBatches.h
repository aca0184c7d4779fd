#pragma once

#include "Src/shared-ui/lists/GUIGenerator.h"

#include <QComboBox>

// The article's parcel of this number, or without one that of this expiry; a new one when there is none. A
// batch that other lots have, too, keeps its expiry and gives it back, unless it is agreed that all of it
// gets this one. Inside a unit of work.
int FindOrCreateParcel(int ArticleID, const QString& No, QDate& Expiry, bool IsAgreed, int LotID);

// A batch is the same in capitals and small letters, and with Cyrillic letters that look like Latin ones. "1"
// and "-" name none.
bool IsSameBatch(const QString& No, const QString& OtherNo);
struct TKnownBatch {
    QDate Expiry; // of what is on the shelf; invalid when nobody has entered it
    bool IsBlocked = false;
};
TKnownBatch FindBatch(int ArticleID, const QString& No, QDate Expiry);
// The one nearest to what was entered, where the shelf has several; invalid, too, when only that lot has any.
QDate KnownExpiry(int ArticleID, const QString& No, QDate Entered, int ExceptLotID);
// Would what is on the shelf get another date than it has? The user decides: true when it shall, else Entered
// becomes the known one, as where none was entered.
bool SettleExpiry(const QString& No, const QDate& Known, QDate& Entered);

// A list to choose the article's batches from, or to type one; each item brings its expiry, else there is
// none.
void FillWithBatches(QComboBox& List, int ArticleID);
QDate ExpiryInList(const QComboBox& List, const QString& No);

// Packs and many files name only the month: then a known day of it stays.
inline bool IsSameMonth(const QDate& Day, const QDate& Other)
{
    return Day.year() == Other.year() && Day.month() == Other.month();
}

// Runs the work, inside a unit of work. A correction of the batch or the supplier may cost the running
// inventory what it has found of an article: then the user is told to count it anew.
void KeepCounted(const QList<int>& ArticleIDs, const std::function<void()>& Work);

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
