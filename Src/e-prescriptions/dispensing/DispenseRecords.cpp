#include "Src/e-prescriptions/dispensing/DispenseRecords.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"

namespace {

const QString IsUnsold = "(NOT EXISTS (SELECT 1 FROM SALE_ITEM SI WHERE SI.SALE_ID = N.SALE_ID))";

// A dispensation counts as unanswered for one day: later, what is missing from the prescription may as well
// have been given elsewhere.
const QString IsUnanswered = "N.IS_DISPENSED IS NULL AND N.DISPENSATION_DATE > CURRENT_DATE - 1";
const QString IsBeingAnnulled = "N.IS_ANNULMENT_SENT = 'T'";

const char SoldElsewhere[] = "Това отпускане по е-рецептата вече е продадено или анулирано от друго работно "
                             "място.\r\nОткажете продажбата.";

const char GoodsStay[] = R"(EXISTS (SELECT 1
                                    FROM SALE_ITEM SI
                                    WHERE SI.SALE_ID = N.SALE_ID
                                      AND SI.GIVEN_QUANTITY + (SELECT COALESCE(SUM(C.DELTA_QUANTITY), 0)
                                                               FROM SALE_COR_ITEM C
                                                               WHERE C.SALE_ITEM_ID = SI.ID) > 0))";

QList<TDispenseRecord> LoadDispenseRecords(const QString& NRN, const QString& Condition,
                                           const QString& State = "P004_XML")
{
    const auto Rows = OpenQuery(QString(R"(SELECT N.ID, N.NRN_DISPENSATION, N.%1 P004_XML, N.P005_XML
                                           FROM NHIS_SALE N
                                           WHERE N.NRN_PRESCRIPTION = :NRN AND N.%1 IS NOT NULL AND %2
                                           ORDER BY N.ID DESC)")
                                    .arg(State, Condition),
                                {{"NRN", NRN}});
    QList<TDispenseRecord> Records;
    for (; !Rows->IsEof(); Rows->Next())
        Records.append({Rows->Field("ID").AsInteger(), NRN, Rows->Field("NRN_DISPENSATION").AsString(),
                        ReadNHISPrescription(Rows->Field("P004_XML").AsString(), NRN),
                        ReadDispensedItems(TNHISXml::LoadFromString(Rows->Field("P005_XML").AsString()))});
    return Records;
}

std::optional<TDispenseRecord> FindTaken(const QString& NRN, const QString& Condition)
{
    const QList<TDispenseRecord> Records = LoadDispenseRecords(NRN, "N.IS_DISPENSED = 'T' AND " + Condition);
    return Records.isEmpty() ? std::nullopt : std::optional(Records.front());
}

// Does at least so much less remain of one than of the other?
bool IsLessBy(const QList<TDispensedItem>& Items, const TNHISPrescription& Less,
              const TNHISPrescription& More)
{
    return std::ranges::all_of(Items, [&](const TDispensedItem& Item) {
        const TNHISMedication* Few = Less.FindMedication(Item.Group, Item.SequenceID);
        const TNHISMedication* Many = More.FindMedication(Item.Group, Item.SequenceID);
        return Few && Many && Many->Remaining - Few->Remaining > Item.Quantity - 0.001;
    });
}

} // namespace

int NoteNHISDispensation(int SaleID, const TNHISPrescription& Prescription, const TNHISXml& Request)
{
    const int ID = NextID("NHIS_SALE_ID");
    ChangeDatabase({lkBarcodes}, [&] {
        ExecSQL(
            R"(INSERT INTO NHIS_SALE (ID, SALE_ID, NRN_PRESCRIPTION, DISPENSATION_DATE, P004_XML, P005_XML)
               VALUES (:ID, :SALE, :NRN, :NOW, :P004, :P005))",
            {{"ID", ID},
             {"SALE", SaleID},
             {"NRN", Prescription.NRN},
             {"NOW", N18Now()},
             {"P004", Prescription.Xml},
             {"P005", Request.ToText()}});
    });
    return ID;
}

// Takes no lock that could keep the answer from being stored: the row is this window's alone.
void SaveNHISDispensationResult(int RecordID, const TNHISXml& Answer)
{
    const QString NRN = ReadDispensationNRN(Answer);
    if (!Answer.IsRefusal() && NRN.isEmpty())
        throw EError("В отговора на НЗИС липсва НРН на отпускането.");
    ChangeDatabase({}, [&] {
        if (Answer.IsRefusal())
            ExecSQL("UPDATE NHIS_SALE SET IS_DISPENSED = 'F', P099_XML = :XML WHERE ID = :ID",
                    {{"XML", Answer.ToText()}, {"ID", RecordID}});
        else
            ExecSQL(
                "UPDATE NHIS_SALE SET IS_DISPENSED = 'T', NRN_DISPENSATION = :NRN, P006_XML = :XML WHERE ID = :ID",
                {{"NRN", NRN}, {"XML", Answer.ToText()}, {"ID", RecordID}});
    });
}

void NoteNHISAnnulment(int RecordID, const TNHISPrescription& AsItIsNow)
{
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE NHIS_SALE SET IS_ANNULMENT_SENT = 'T', ANNULMENT_XML = :STATE WHERE ID = :ID",
                {{"ID", RecordID}, {"STATE", AsItIsNow.Xml}});
    });
}

QString FindUnansweredLrn(int SaleID, const QString& NRN, const QList<TDispensedItem>& Items)
{
    const auto Tries = OpenQuery(R"(SELECT P005_XML FROM NHIS_SALE
                                    WHERE SALE_ID = :SALE AND NRN_PRESCRIPTION = :NRN AND P005_XML IS NOT NULL
                                      AND P099_XML IS NULL AND IS_DISPENSED IS DISTINCT FROM 'T'
                                    ORDER BY ID DESC)",
                                 {{"SALE", SaleID}, {"NRN", NRN}});
    for (; !Tries->IsEof(); Tries->Next())
        if (const TNHISXml Request = TNHISXml::LoadFromString(Tries->Field(0).AsString());
            std::ranges::is_permutation(ReadDispensedItems(Request), Items))
            return ReadDispensationLrn(Request);
    return {};
}

bool HasUnansweredDispensation(const QString& NRN)
{
    return QueryHasRows(QString("SELECT 1 FROM NHIS_SALE N WHERE N.NRN_PRESCRIPTION = :NRN AND (%1 OR %2)")
                            .arg(IsUnanswered, IsBeingAnnulled),
                        {{"NRN", NRN}});
}

void SettleUnansweredDispensations(const TNHISPrescription& AsItIsNow)
{
    for (const TDispenseRecord& Record : LoadDispenseRecords(AsItIsNow.NRN, IsUnanswered))
        ChangeDatabase({lkBarcodes}, [&] {
            ExecSQL("UPDATE NHIS_SALE SET IS_DISPENSED = :TAKEN WHERE ID = :ID AND IS_DISPENSED IS NULL",
                    {{"TAKEN", IsLessBy(Record.Items, AsItIsNow, Record.Prescription) ? "T" : "F"},
                     {"ID", Record.ID}});
        });
    for (const TDispenseRecord& Record : LoadDispenseRecords(AsItIsNow.NRN, IsBeingAnnulled, "ANNULMENT_XML"))
        ChangeDatabase({lkBarcodes}, [&] {
            if (IsLessBy(Record.Items, Record.Prescription, AsItIsNow))
                ForgetDispensation(Record.ID);
            else
                ExecSQL("UPDATE NHIS_SALE SET IS_ANNULMENT_SENT = 'F' WHERE ID = :ID", {{"ID", Record.ID}});
        });
}

std::optional<TDispenseRecord> FindSaleDispensation(const QString& NRN, int SaleID)
{
    return FindTaken(NRN, QString("N.SALE_ID = %1").arg(SaleID));
}

std::optional<TDispenseRecord> FindUnsoldDispensation(const QString& NRN)
{
    return FindTaken(NRN, IsUnsold);
}

void RefuseSoldElsewhere(int RecordID, int SaleID)
{
    if (QueryHasRows("SELECT 1 FROM NHIS_SALE N WHERE ID = :ID AND SALE_ID <> :SALE AND NOT " + IsUnsold,
                     {{"SALE", SaleID}, {"ID", RecordID}}))
        throw EError(SoldElsewhere);
}

void AttachDispensation(int RecordID, int SaleID)
{
    RefuseSoldElsewhere(RecordID, SaleID);
    if (ExecSQL("UPDATE NHIS_SALE SET SALE_ID = :SALE WHERE ID = :ID",
                {{"SALE", SaleID}, {"ID", RecordID}}) == 0)
        throw EError(SoldElsewhere);
}

void NoteUnregisteredSale(int SaleID, const TNHISPrescription& Prescription)
{
    if (GetSaleNHISNrns(SaleID).RecordID < 0)
        ExecSQL(
            R"(INSERT INTO NHIS_SALE (ID, SALE_ID, NRN_PRESCRIPTION, DISPENSATION_DATE, IS_DISPENSED, P004_XML)
               VALUES (NEXT VALUE FOR NHIS_SALE_ID, :SALE, :NRN, :NOW, 'F', :P004))",
            {{"SALE", SaleID}, {"NRN", Prescription.NRN}, {"NOW", N18Now()}, {"P004", Prescription.Xml}});
}

QDate FindUnregisteredSale(const QString& NRN)
{
    return GetQueryValue(QString(R"(SELECT MAX(N.DISPENSATION_DATE)
                                    FROM NHIS_SALE N
                                    WHERE N.NRN_PRESCRIPTION = :NRN AND %1
                                        AND NOT EXISTS (SELECT 1 FROM NHIS_SALE T
                                                        WHERE T.SALE_ID = N.SALE_ID AND T.IS_DISPENSED = 'T'
                                                          AND T.NRN_PRESCRIPTION = N.NRN_PRESCRIPTION))")
                             .arg(GoodsStay),
                         {{"NRN", NRN}})
        .toDate();
}

QDate FindLastSaleOf(const QString& NRN)
{
    return GetQueryValue(R"(SELECT MAX(S.SALE_DATE)
                            FROM NHIS_SALE N
                            JOIN SALE S ON S.ID = N.SALE_ID
                            WHERE N.NRN_PRESCRIPTION = :NRN AND N.IS_DISPENSED = 'T')",
                         {{"NRN", NRN}})
        .toDate();
}

bool IsOnRecord(int RecordID)
{
    return QueryHasRows("SELECT 1 FROM NHIS_SALE WHERE ID = :ID AND IS_DISPENSED IS DISTINCT FROM 'F'",
                        {{"ID", RecordID}});
}

void ForgetDispensation(int RecordID)
{
    ChangeDatabase({}, [&] {
        ExecSQL(QString(R"(UPDATE NHIS_SALE N
                           SET IS_DISPENSED = 'F', IS_ANNULMENT_SENT = 'F', NRN_DISPENSATION = NULL, ANNULMENT_XML = NULL,
                               P005_XML = NULL, P006_XML = NULL
                           WHERE N.ID = :ID AND %1)")
                    .arg(GoodsStay),
                {{"ID", RecordID}});
        ExecSQL("DELETE FROM NHIS_SALE WHERE ID = :ID AND IS_DISPENSED IS DISTINCT FROM 'F'",
                {{"ID", RecordID}});
    });
}

void ForgetUnregistered(int RecordID)
{
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM NHIS_SALE WHERE ID = :ID AND IS_DISPENSED = 'F'", {{"ID", RecordID}});
    });
}

QList<TDispenseRecord> DispensationsOfSale(int SaleID)
{
    const auto Rows = OpenQuery(R"(SELECT ID, NRN_PRESCRIPTION, NRN_DISPENSATION, P004_XML, P005_XML
                                   FROM NHIS_SALE
                                   WHERE SALE_ID = :ID AND IS_DISPENSED = 'T'
                                   ORDER BY ID)",
                                {{"ID", SaleID}});
    QList<TDispenseRecord> Records;
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        TDispenseRecord Of;
        Of.ID = Row["ID"].AsInteger();
        Of.PrescriptionNRN = Row["NRN_PRESCRIPTION"].AsString();
        Of.DispensationNRN = Row["NRN_DISPENSATION"].AsString();
        if (!Row["P004_XML"].IsNull() && !Row["P005_XML"].IsNull()) {
            Of.Prescription = ReadNHISPrescription(Row["P004_XML"].AsString(), Of.PrescriptionNRN);
            Of.Items = ReadDispensedItems(TNHISXml::LoadFromString(Row["P005_XML"].AsString()));
        }
        Records += Of;
    }
    return Records;
}

QStringList UnansweredOfSale(int SaleID)
{
    return FillStringsFromQuery(QString(R"(SELECT DISTINCT N.NRN_PRESCRIPTION
                                           FROM NHIS_SALE N
                                           WHERE N.SALE_ID = :ID
                                             AND (%1 OR N.IS_DISPENSED IS NULL
                                                        AND NOT EXISTS (SELECT 1 FROM NHIS_SALE T
                                                                        WHERE T.SALE_ID = N.SALE_ID AND T.IS_DISPENSED = 'T'
                                                                          AND T.NRN_PRESCRIPTION = N.NRN_PRESCRIPTION)))")
                                    .arg(IsBeingAnnulled),
                                "NRN_PRESCRIPTION", {{"ID", SaleID}});
}

TSaleNRNs GetSaleNHISNrns(int SaleID)
{
    const QVariantList Row =
        GetQueryValue(R"(SELECT FIRST 1 ID, NRN_PRESCRIPTION, NRN_DISPENSATION, IS_DISPENSED
                         FROM NHIS_SALE
                         WHERE SALE_ID = :ID
                         ORDER BY IS_DISPENSED DESC NULLS LAST, ID DESC)",
                      {{"ID", SaleID}})
            .toList();
    if (Row.isEmpty())
        return {};
    return {Row[0].toInt(), Row[1].toString(), Row[2].toString(), Row[3].toString() == "T"};
}

std::optional<TNHISPrescription> LoadNHISPrescriptionOfSale(int SaleID)
{
    const TSaleNRNs NRNs = GetSaleNHISNrns(SaleID);
    const QString Xml =
        GetQueryValue("SELECT P004_XML FROM NHIS_SALE WHERE ID = :ID", {{"ID", NRNs.RecordID}}).toString();
    return Xml.isEmpty() ? std::nullopt : std::optional(ReadNHISPrescription(Xml, NRNs.Prescription));
}
