#pragma once

#include <QComboBox>
#include <QDate>

// What the maker has produced at once has one number and one expiry, also where deliveries write them differently.
// Lots refer to it by a row of PARCEL.

// Finds the article's parcel with this number, or without a number the one with this expiry. Makes a new one
// when there is none. A batch that other lots have, too, keeps its expiry, which is written to Expiry, unless
// IsAgreed: then the whole batch gets the new one. Call it inside a unit of work.
int FindOrCreateParcel(int ArticleID, const QString& No, QDate& Expiry, bool IsAgreed, int LotID);

// Whether two numbers mean the same batch. Small and capital letters are the same, and so are Cyrillic
// letters that look like Latin ones. "1" and "-" name no batch.
bool IsSameBatch(const QString& No, const QString& OtherNo);
inline bool NamesBatch(const QString& No)
{
    return IsSameBatch(No, No);
}
struct TKnownBatch {
    QDate Expiry; // the expiry that the batch has on the shelf; invalid when nobody has entered one
    bool IsBlocked = false;
};
TKnownBatch FindBatch(int ArticleID, const QString& No, QDate Expiry);
// The one nearest to what was entered, where the shelf has several; invalid, too, when only that lot has any.
QDate KnownExpiry(int ArticleID, const QString& No, QDate Entered, int ExceptLotID);
// Would what is on the shelf get another date than it has? The user decides: true when it shall, else Entered
// becomes the known one, as where none was entered.
bool SettleExpiry(const QString& No, const QDate& Known, QDate& Entered);

// Fills a list with the article's batches. The user may also type one. Each item knows its expiry.
void FillWithBatches(QComboBox& List, int ArticleID);
QDate ExpiryInList(const QComboBox& List, const QString& No);

// Packs and many files name only the month. Within the same month a known day stays.
inline bool IsSameMonth(const QDate& Day, const QDate& Other)
{
    return Day.year() == Other.year() && Day.month() == Other.month();
}

// Blocks a parcel that takes over the goods of a blocked one.
void KeepBlocked(int OldParcelID, int NewParcelID);
