#pragma once

#include "Src/e-prescriptions/messages/NHISMessages.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"

#include <optional>

// What the health system was told of sales: the table NHIS_SALE. A dispensation is on record before it is
// sent and its answer at once, each in a commit of its own, so that they outlive the sale's window.
struct TDispenseRecord {
    int ID = -1;
    QString PrescriptionNRN;
    QString DispensationNRN;        // empty where it was taken and its answer was lost
    TNHISPrescription Prescription; // as it was before
    QList<TDispensedItem> Items;
};

// With the prescription as it has just been read: what differs later is this dispensation's doing.
int NoteNHISDispensation(int SaleID, const TNHISPrescription& Prescription, const TNHISXml& Request);
void SaveNHISDispensationResult(int RecordID,
                                const TNHISXml& Answer); // a refusal, or a success with its number

// The number under which the same went out before for this sale, without an answer: should both arrive, the
// health system takes one.
QString FindUnansweredLrn(int SaleID, const QString& NRN, const QList<TDispensedItem>& Items);

// Before an annulment goes out; a success deletes the record.
void NoteNHISAnnulment(int RecordID, const TNHISPrescription& AsItIsNow);

// Was a dispensation or an annulment sent that got no answer? What is left of the prescription now tells
// whether it was taken.
bool HasUnansweredDispensation(const QString& NRN);
void SettleUnansweredDispensations(const TNHISPrescription& AsItIsNow);

std::optional<TDispenseRecord> FindSaleDispensation(const QString& NRN, int SaleID); // that was taken
// One that was taken, and whose sale was never stored or is gone.
std::optional<TDispenseRecord> FindUnsoldDispensation(const QString& NRN);
bool IsOnRecord(int RecordID); // and not refused or annulled

// After its annulment. As long as the patient has something of the sale, a note stays that it is
// unregistered.
void ForgetDispensation(int RecordID);

// Merged sales have several. Of a patient whose data were erased only the numbers are left.
QList<TDispenseRecord> DispensationsOfSale(int SaleID);
// The prescriptions of whose dispensation, or of its annulment, this sale never heard, however long ago.
QStringList UnansweredOfSale(int SaleID);

// These raise when another sale has taken it meanwhile; the second runs inside the sale's unit of work.
void RefuseSoldElsewhere(int RecordID, int SaleID);
void AttachDispensation(int RecordID, int SaleID);

// A sale from a prescription of which the health system doesn't know, so that it would hand it out again.
void NoteUnregisteredSale(int SaleID, const TNHISPrescription& Prescription); // inside its unit of work
QDate FindUnregisteredSale(const QString& NRN); // its day; null for none, or where all came back

QDate FindLastSaleOf(const QString& NRN); // its day; null where none was dispensed here

// The sale's dispensation, or else its last try at one.
struct TSaleNRNs {
    int RecordID = -1;
    QString Prescription;
    QString Dispensation; // empty also when the answer that held it was lost
    bool IsDispensed = false;
};
TSaleNRNs GetSaleNHISNrns(int SaleID);
std::optional<TNHISPrescription> LoadNHISPrescriptionOfSale(int SaleID);
