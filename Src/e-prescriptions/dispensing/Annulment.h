#pragma once

#include "Src/e-prescriptions/dispensing/DispenseRecords.h"

// Taking a dispensation back from the health system.

// Annuls a dispensation and takes it off the record; raises when that fails.
void SendAnnulment(const TSaleNRNs& Dispensation, const QString& Reason, const TNHISPharmacist& Pharmacist);

// Asks for a confirmation and a reason, and tells how it ended; true when it is annulled.
bool AnnulNHISDispensation(const TSaleNRNs& Dispensation,
                           const QString& Question = "Сигурни ли сте, че желаете да анулирате отпускането?");

// Fetches the prescription as it is now, and settles by it what has become of requests that got no answer.
TNHISPrescription SettleWithNHIS(const QString& PrescriptionNRN, const QString& SenderID);
