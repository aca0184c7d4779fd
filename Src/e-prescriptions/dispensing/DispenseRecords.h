#pragma once

#include "Src/e-prescriptions/messages/NHISMessages.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"

#include <optional>

// What the health system was told of sales: the table NHIS_SALE. A dispensation is on record before it is
// sent and its answer at once, each in a commit of its own, so that they outlive the sale's window.
struct TDispenseRecord {
    int ID = -1;
    QString PrescriptionNRN;
    QString DispensationNRN;        // empty when it was taken but its answer was lost
    TNHISPrescription Prescription; // as it was before the dispensation
    QList<TDispensedItem> Items;
};

// Notes a dispensation before it is sent, with the prescription as it has just been read: what differs later
// is this dispensation's doing.
int NoteNHISDispensation(int SaleID, const TNHISPrescription& Prescription, const TNHISXml& Request);
void SaveNHISDispensationResult(int RecordID,
                                const TNHISXml& Answer); // a refusal, or a success with its number

// The number of an earlier request for this sale that had the same items and got no answer. Repeated under
// that number, only one of the two counts for the health system.
QString FindUnansweredLrn(int SaleID, const QString& NRN, const QList<TDispensedItem>& Items);

// Notes an annulment before it goes out; a success deletes the record.
void NoteNHISAnnulment(int RecordID, const TNHISPrescription& AsItIsNow);

// Was a dispensation or an annulment sent that got no answer? What is left of the prescription now tells
// whether it was taken.
bool HasUnansweredDispensation(const QString& NRN);
void SettleUnansweredDispensations(const TNHISPrescription& AsItIsNow);

std::optional<TDispenseRecord> FindSaleDispensation(const QString& NRN, int SaleID); // one that was taken
// A dispensation that was taken, but whose sale was never stored or is gone.
std::optional<TDispenseRecord> FindUnsoldDispensation(const QString& NRN);
bool IsOnRecord(int RecordID); // neither refused nor annulled

// Deletes the record after its annulment. As long as the patient has something of the sale, a note stays that
// the sale is unregistered.
void ForgetDispensation(int RecordID);
void ForgetUnregistered(int RecordID); // also that note: what he keeps of the sale was bought beside it

// Merged sales have several. When a patient's data were erased, the records have only the numbers.
QList<TDispenseRecord> DispensationsOfSale(int SaleID);
// The prescriptions whose dispensation, or its annulment, got no answer for this sale, however long ago.
QStringList UnansweredOfSale(int SaleID);

// These raise when another sale has taken the dispensation
// meanwhile; the second runs inside the sale's unit of work.
void RefuseSoldElsewhere(int RecordID, int SaleID);
void AttachDispensation(int RecordID, int SaleID);

// Notes a sale that the health system doesn't know of, so that it would hand out the prescription again.
void NoteUnregisteredSale(int SaleID, const TNHISPrescription& Prescription); // inside its unit of work
QDate FindUnregisteredSale(const QString& NRN); // its day; null for none, or where all came back

QDate FindLastSaleOf(const QString& NRN); // the day of the sale; null when nothing was dispensed here

// The sale's dispensation, or else its last try at one.
struct TSaleNRNs {
    int RecordID = -1;
    QString Prescription;
    QString Dispensation; // empty also when the answer that held it was lost
    bool IsDispensed = false;
};
TSaleNRNs GetSaleNHISNrns(int SaleID);
std::optional<TNHISPrescription> LoadNHISPrescriptionOfSale(int SaleID);
