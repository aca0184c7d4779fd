#pragma once

#include "Src/counter/closing/SaleAddOn.h"
#include "Src/counter/saving/TakenBack.h"
#include "Src/e-prescriptions/hub/EPrescription.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"

// What a sale's window is opened with to sell an electronic prescription.
template <typename TPrescriptionOf>
struct TEPrescriptionSource : TSaleSource {
    explicit TEPrescriptionSource(const TPrescriptionOf& Prescription) : Prescription(Prescription) {}
    const TPrescriptionOf Prescription;

    // A resumed sale would go on without its prescription.
    // The lookup of prescriptions knows what is left to do.
    bool MayBeResumed() const override { return false; }
};
using TNHISSource = TEPrescriptionSource<TNHISPrescription>;
using THubSource = TEPrescriptionSource<TEPrescription>;

// Fills a new sale from its prescription, and reports what is dispensed before the sale is saved. A stored
// sale only shows the prescription. Null for a sale without one.
std::unique_ptr<TSaleAddOn> MakeEPrescriptionAddOn(TSaleHost& Host);

void AnnulTakenBack(const TTakenBack& What); // asks the user first; a listener of OnTakenBack

// Opens a sale's editor for a prescription that was found,
// and lets the lists of sales annul what was dispensed.
void ConnectEPrescriptionSales();
