#pragma once

#include "Src/e-prescriptions/dispensing/DispenseRecords.h"

// Tells that an article is given in place of a prescribed medicine, and why.
struct TNHISSubstitution {
    QString SequenceID;
    QString Type; // G generic, T therapeutic
    QString Reason;
};

// A line of a sale, as far as an electronic prescription is concerned.
struct TDispensedLine {
    int ArticleID = -1;
    int Quantity = 0; // in atomic units
    std::optional<TNHISSubstitution> Substitution = {};
    QString SoldAs = {}; // the fund's code at the sale, when another article has it by now
};

// One sale's dispensing of an electronic prescription. However often the sale is confirmed, and wherever it
// was interrupted before, the health system ends with one dispensation of what was sold.
class TNHISDispensation {
public:
    // Where a dispensation of the prescription has no sale, this one goes on with it.
    explicit TNHISDispensation(const TNHISPrescription& Prescription);
    explicit TNHISDispensation(const TDispenseRecord& Registered);

    const TNHISPrescription& Prescription() const { return FPrescription; } // before this dispensation
    const TNHISMedication* MedicationOf(const TDispensedLine& Line) const;  // null for what is sold beside it

    QList<TDispensedLine> LinesToSell() const; // what is registered, else what is selected and known here
    QList<TNHISMedication> UnknownMedicines() const; // selected ones that are no article of the pharmacy

    std::optional<TNHISReceiver> Receiver; // when somebody else takes the medicines for the patient

    // Raises what stands in the way. A registration with other lines is annulled first.
    void Register(int SaleID, const QList<TDispensedLine>& Lines, const TNHISPharmacist& Pharmacist);
    QString Test(const QList<TDispensedLine>& Lines, const TNHISPharmacist& Pharmacist) const; // the answer
    bool IsRegisteredAs(const QList<TDispensedLine>& Lines) const;
    int RegisteredUnitsOf(const TDispensedLine& Line) const;
    bool IsRegistered() const { return FRecord.has_value(); }
    QString NRN() const { return FRecord ? FRecord->DispensationNRN : QString(); }

    void Store(int SaleID) const; // inside the sale's unit of work
    void Discard();               // the sale is given up: offers to annul what is registered

private:
    QList<const TNHISMedication*> MedicationsOf(const TDispensedLine& Line) const;
    QList<TDispensedItem> ItemsOf(const QList<TDispensedLine>& Lines) const;
    TDispensedItem ItemOf(const TNHISMedication& Medication, const TDispensedLine& Line, int Quantity) const;
    void SelectRegistered();
    void RenewRecord(int SaleID, const QString& SenderID);

    TNHISPrescription FPrescription;
    std::optional<TDispenseRecord> FRecord; // set when the health system has taken it
};
