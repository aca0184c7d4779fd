#pragma once

#include "Src/e-prescriptions/dispensing/DispenseRecords.h"

// Taking a dispensation back from the health system.

// Raises unless it is annulled and off the record.
void SendAnnulment(const TSaleNRNs& Dispensation, const QString& Reason, const TNHISPharmacist& Pharmacist);

// Asks for a confirmation and a reason, and tells how it ended; true when it is annulled.
bool AnnulNHISDispensation(const TSaleNRNs& Dispensation,
                           const QString& Question = "Сигурни ли сте, че желаете да анулирате отпускането?");

// The prescription as it is now, by which it is known what has become of requests that got no answer.
TNHISPrescription SettleWithNHIS(const QString& PrescriptionNRN, const QString& SenderID);
