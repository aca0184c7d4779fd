#pragma once

#include "Platform/values/Errors.h"
#include "Src/core/database/SeenRows.h"
#include "Src/orders/lines/OrderLine.h"

#include <QHash>

// Others have changed the same line of the order meanwhile.
class EOrderConflict : public EError {
public:
    using EError::EError;
};

// An order to a supplier as the pharmacy keeps it. It is numbered when it is stored for the first time.
struct TSupplierOrder {
    int ID = 0; // 0: not stored yet
    int DocumentNo = 0;
    TOrderParams Params;
    QString Signature = NewSignature(); // by which an order is known before it has a number
    TOrderLines Lines;

    bool IsNew() const { return ID == 0; }
    bool IsChanged() const; // since it was loaded or saved

    void Load(int No);
    // Writes what was changed here, and takes over what others have changed meanwhile. Raises EOrderConflict
    // where that is the same line. Without lines, the stored order goes, unless others have added some.
    void Save();
    // Writes these stored lines only, whose goods have gone elsewhere, wholly or in part. Other changes wait.
    void SaveLines(const QList<int>& LineIDs);
    // Loads it again, and makes the changes of this user there. Where others have changed the same goods,
    // theirs stay, and a sentence tells it.
    QStringList Renew();

    using TStored = QHash<int, int>; // line -> what was ordered in it
    const TStored& Stored() const { return FStored; }
    void SetStored(const TStored& Stored) { FStored = Stored; } // for who resumes it: then Renew

    QString ParamsText() const;
    void SetParamsText(const QString& Text); // what an older text lacks stays as it is

private:
    static QString NewSignature();
    void SaveLine(TOrderLine& Line);
    void DeleteLines(const QList<int>& LineIDs); // without any line in it, the order goes, too
    EOrderConflict Conflict() const;
    void TakeOverOthersWork();

    TStored FStored;
    TSeenRows FSeen;
};

// Keeps lines as an order of their own, such as what somebody else can't deliver. Answers its number.
int StoreSupplierOrder(const TOrderLines& Lines, int SupplierID, TDeliveryKind Store);

bool IsOrderStored(const QString& Signature);
