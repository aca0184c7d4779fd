#pragma once

#include "Platform/values/Published.h"
#include "Src/core/ProgramClock.h"

class TDVReader;
class TDVWriter;

enum TN18DocumentType : quint8 { dtSale, dtSaleCor };

// What Ordinance N-18 wants known of a sale or a credit note: its unique sale number (UNP), the device and
// the workstation that registered it, and the number of its receipt. Every document that prints a receipt
// owns one. AssignN18DocumentUNP stamps it, the document's save inserts it, PrintReceipt adds the receipt's
// number. Outside N-18 mode it neither reads nor writes the database.
class TN18Document : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, N18FDDocumentNo)
    PUBLISHED(int, N18FiscalDeviceID, -1)
    PUBLISHED(int, N18WorkStationID, -1)
    PUBLISHED(QString, N18UNP)
    PUBLISHED(QDateTime, N18RegisterDate, N18Now())
    PUBLISHED(QDateTime, N18StartDate, N18Now())
    PUBLISHED(TN18DocumentType, N18DocumentType, dtSale)

public:
    void Clear() { Assign(TN18Document()); }
    void Assign(const TN18Document& Source);

    // Takes the ID of the SALE or SALE_COR row. Without a row of its own the record is empty, its numbers 0.
    void Load(int DocumentID);
    void Insert(int DocumentID) const; // inside the unit that stores the document

    // Everything but the type travels.
    void WriteToStream(TDVWriter& Writer) const;
    void ReadFromStream(TDVReader& Reader);
};

// N18_SALE or N18_SALE_COR.
QString N18Table(TN18DocumentType Type);
