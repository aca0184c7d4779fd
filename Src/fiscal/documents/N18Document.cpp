#include "Src/fiscal/documents/N18Document.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"

QString N18Table(TN18DocumentType Type)
{
    return Type == dtSaleCor ? "N18_SALE_COR" : "N18_SALE";
}

void TN18Document::Assign(const TN18Document& Source)
{
    SetN18FDDocumentNo(Source.N18FDDocumentNo());
    SetN18FiscalDeviceID(Source.N18FiscalDeviceID());
    SetN18WorkStationID(Source.N18WorkStationID());
    SetN18UNP(Source.N18UNP());
    SetN18RegisterDate(Source.N18RegisterDate());
    SetN18StartDate(Source.N18StartDate());
    SetN18DocumentType(Source.N18DocumentType());
}

void TN18Document::Load(int DocumentID)
{
    if (!N18Mode)
        return;
    const QVariantList Row =
        GetQueryValue(
            QString(R"(SELECT UNP, START_DATE, REGISTER_DATE, FISCAL_DEVICE_ID, WORKSTATION_ID, FD_DOCUMENT_NO
                       FROM %1
                       WHERE ID = :ID)")
                .arg(N18Table(N18DocumentType())),
            {{"ID", DocumentID}})
            .toList();
    SetN18UNP(Row.value(0).toString());
    SetN18StartDate(Row.value(1).toDateTime());
    SetN18RegisterDate(Row.value(2).toDateTime());
    SetN18FiscalDeviceID(Row.value(3).toInt());
    SetN18WorkStationID(Row.value(4).toInt());
    SetN18FDDocumentNo(Row.value(5).toInt());
}

void TN18Document::Insert(int DocumentID) const
{
    if (!N18Mode)
        return;
    ExecSQL(
        QString(
            R"(INSERT INTO %1 (ID, FISCAL_DEVICE_ID, WORKSTATION_ID, UNP, START_DATE, REGISTER_DATE, FD_DOCUMENT_NO)
               VALUES (:ID, :DEVICE, :WORKSTATION, :UNP, :STARTED, :REGISTERED, :RECEIPT_NO))")
            .arg(N18Table(N18DocumentType())),
        {{"ID", DocumentID},
         {"DEVICE", N18FiscalDeviceID()},
         {"WORKSTATION", N18WorkStationID()},
         {"UNP", N18UNP()},
         {"STARTED", N18StartDate()},
         {"REGISTERED", N18RegisterDate()},
         {"RECEIPT_NO", N18FDDocumentNo()}});
}

void TN18Document::WriteToStream(TDVWriter& Writer) const
{
    Writer.WriteString(N18UNP());
    Writer.WriteDate(N18StartDate());
    Writer.WriteDate(N18RegisterDate());
    Writer.WriteInteger(N18FiscalDeviceID());
    Writer.WriteInteger(N18WorkStationID());
    Writer.WriteInteger(N18FDDocumentNo());
}

void TN18Document::ReadFromStream(TDVReader& Reader)
{
    SetN18UNP(Reader.ReadString());
    SetN18StartDate(Reader.ReadDate());
    SetN18RegisterDate(Reader.ReadDate());
    SetN18FiscalDeviceID(Reader.ReadInteger());
    SetN18WorkStationID(Reader.ReadInteger());
    SetN18FDDocumentNo(Reader.ReadInteger());
}
