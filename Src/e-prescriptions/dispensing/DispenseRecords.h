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

int NoteNHISDispensation(int SaleID, const TNHISPrescription& Prescription, const TNHISXml& Request);
void SaveNHISDispensationResult(int RecordID,
                                const TNHISXml& Answer); // a refusal, or a success with its number

// Was one sent that got no answer? What is left of the prescription now tells whether it was taken.
bool HasUnansweredDispensation(const QString& NRN);
void SettleUnansweredDispensations(const TNHISPrescription& AsItIsNow);

std::optional<TDispenseRecord> FindSaleDispensation(const QString& NRN, int SaleID); // that was taken
// One that was taken, and whose sale was never stored or is gone.
std::optional<TDispenseRecord> FindUnsoldDispensation(const QString& NRN);
// Inside the sale's unit of work. Raises when another sale has taken it meanwhile.
void AttachDispensation(int RecordID, int SaleID);
void DeleteDispenseRecord(int RecordID); // after its annulment

// The sale's dispensation, or else its last try at one.
struct TSaleNRNs {
    int RecordID = -1;
    QString Prescription;
    QString Dispensation;
};
TSaleNRNs GetSaleNHISNrns(int SaleID);
std::optional<TNHISPrescription> LoadNHISPrescriptionOfSale(int SaleID);
