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

    // A resumed sale would be sold without its prescription. The lookup knows what is left to do.
    bool MayBeResumed() const override { return false; }
};
using TNHISSource = TEPrescriptionSource<TNHISPrescription>;
using THubSource = TEPrescriptionSource<TEPrescription>;

// Fills the sale from the prescription, and reports what is dispensed before it is saved. Of a stored sale it
// only shows the prescription. Null for a sale that has none.
std::unique_ptr<TSaleAddOn> MakeEPrescriptionAddOn(TSaleHost& Host);

void AnnulTakenBack(const TTakenBack& What); // asks first; a listener of OnTakenBack

// Leads from a prescription that was found to its editor, and from the lists of sales to the annulment.
void ConnectEPrescriptionSales();
