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
    int ID = 0; // 0 while the order isn't stored
    int DocumentNo = 0;
    TOrderParams Params;
    QString Signature = NewSignature(); // identifies the order before it has a number
    TOrderLines Lines;

    bool IsNew() const { return ID == 0; }
    bool IsChanged() const; // since the order was loaded or saved

    void Load(int No);
    // Writes what was changed here, and takes over what others have changed
    // meanwhile. Raises EOrderConflict when both have changed the same line.
    // Without lines, the stored order is deleted, unless others have added some.
    void Save();
    // Writes these stored lines only, whose goods have gone elsewhere, wholly or in part. Other changes wait.
    void SaveLines(const QList<int>& LineIDs);
    // Loads it again, and makes the changes of this user there. Where others have changed the same goods,
    // theirs stay, and a sentence tells it.
    QStringList Renew();

    using TStored = QHash<int, int>; // the ordered quantities, by line
    const TStored& Stored() const { return FStored; }
    void SetStored(const TStored& Stored) { FStored = Stored; } // for a resumed order; call Renew after it

    QString ParamsText() const;
    void SetParamsText(const QString& Text); // values that an older text lacks stay as they are

private:
    static QString NewSignature();
    void SaveLine(TOrderLine& Line);
    void DeleteLines(const QList<int>& LineIDs); // without any line in it, the order goes, too
    EOrderConflict Conflict() const;
    void TakeOverOthersWork();

    TStored FStored;
    TSeenRows FSeen;
};

// Keeps lines as an order of their own, such as goods that
// a supplier can't deliver. Answers the order's number.
int StoreSupplierOrder(const TOrderLines& Lines, int SupplierID, TDeliveryKind Store);

bool IsOrderStored(const QString& Signature);
