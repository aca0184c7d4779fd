#pragma once

#include "Src/verification/codes/ProductInfo.h"
#include "Src/verification/packs/PackDocument.h"

#include <QList>

class TDVReader;
class TDVWriter;

enum TCheckedState { csNoResult = -1, csFailed, csPassed };

// One pack on a line of a document.
struct TEMVSPackInfo {
    int ID = -1; // -1 until the line is saved
    int ItemID = -1;
    int PackOperationID = -1; // -1 until the verification system has answered or the line is saved
    TCheckedState CheckedState = csNoResult;
    int PackID = -1;

    bool operator==(const TEMVSPackInfo&) const = default;
};

// How the packs of a line stand, all together.
enum TBarcodesStatus { bsPassed = 1, bsWaiting = 3, bsFailed, bsFailedAndWaiting };

// The packs scanned for one line of a document: a plain value that the line holds, copies, loads and saves
// with itself. Take the class of the document's kind, below.
class TEMVSItemInfo {
public:
    TPackDocument Document() const { return FDocument; }
    const QList<TEMVSPackInfo>& Packs() const { return FPacks; }
    int ItemsCount() const { return int(FPacks.size()); }
    const TEMVSPackInfo* FindPack(int PackID) const;

    // A pack is listed once. Scanned again, it only gains the result that it lacked.
    void AddPack(const TEMVSPackInfo& Pack);
    void Clear() { FPacks.clear(); }

    TBarcodesStatus GetBarcodesStatus() const;
    bool HasFailedPacks() const { return Has(csFailed); }

    void LoadFromDB(int ItemID, bool ClearFirst = true);

    // Call it inside the document's ChangeDatabase; it takes no locks. Afterwards the line has exactly these
    // packs, and a pack without an answer has an operation that waits for SendEMVSPendingPacks. May be called
    // again for another line that replaces the first. After a rollback the document puts back what this
    // object held before. Issue documents name what their packs shall become.
    void SaveToDB(int ItemID, TProductState TargetState = psUnknown);

    void WriteToStream(TDVWriter& Writer) const;
    void ReadFromStream(TDVReader& Reader);

    bool operator==(const TEMVSItemInfo&) const = default;

protected:
    explicit TEMVSItemInfo(TPackDocument Document) : FDocument(Document) {}

private:
    bool Has(TCheckedState State) const;

    TPackDocument FDocument;
    int FItemID = -1;
    QList<TEMVSPackInfo> FPacks;
};

template <TPackDocument Kind>
struct TEMVSItemInfoOf : TEMVSItemInfo {
    TEMVSItemInfoOf() : TEMVSItemInfo(Kind) {}
};
using TEMVSDeliveryItemInfo = TEMVSItemInfoOf<pdDelivery>;
using TEMVSSaleItemInfo = TEMVSItemInfoOf<pdSale>;
using TEMVSInvCorItemInfo = TEMVSItemInfoOf<pdInvCor>;
using TEMVSSaleCorItemInfo = TEMVSItemInfoOf<pdSaleCor>;

// A line that leaves its document calls this, inside the
// document's ChangeDatabase. The operations stay on record.
void DeleteEMVSItemInfo(TPackDocument Document, int ItemID);
