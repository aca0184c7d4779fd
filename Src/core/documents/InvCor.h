#pragma once

#include "Platform/values/Errors.h"

#include <QDateTime>
#include <QVariant>

// What all documents of INV_COR share: write-offs, protocols, corrections, inventories, returns.

// The highest number of the type and one more. A proposal only, unless the caller holds lkIssueDocuments.
int NextInvCorNo(int DocumentTypeID);

// A document can't have moved its goods on its day: whoever
// enters the document gets back to the field of the date.
class EWrongDay : public EError {
public:
    using EError::EError;
};

struct TInvCorHeader {
    int TypeID;
    QDateTime Date;
    int UserID;
    QString Remark = {};
    QVariant CustomerID = {};
    QVariant DeliveryID = {};
};

struct TInsertedInvCor {
    int ID;
    int No;
};

// The next two stand inside a unit of work that holds lkIssueDocuments and lkStock.
TInsertedInvCor InsertInvCor(const TInvCorHeader& Header);

// Takes a quantity from a lot, or gives one below 0 to it, and adds it to the document's line for that lot,
// which is made where there is none. False, and nothing changed, when the lot holds less. A quick inventory
// lasts for days: the counts of each day have a line of their own.
[[nodiscard]] bool TakeWithInvCor(int InvCorID, int DeliveryItemID, int Quantity,
                                  const QVariant& CountedAt = {});

// Refuses a document with stored lines on a day before the delivery of its lots: there were no such goods,
// and a month that is closed would stand below zero.
void RefuseDayBeforeDelivery(int InvCorID);
