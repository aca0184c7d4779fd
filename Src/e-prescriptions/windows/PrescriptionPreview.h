#pragma once

#include <QString>

struct TNHISPrescription;

// The prescription as a patient would have it on paper; with a sale, under the numbers of its dispensation.
void ShowNHISPrescriptionPreview(const TNHISPrescription& Prescription, int SaleID = -1);

void ShowNHISMessageDetails(const QString& Xml);
