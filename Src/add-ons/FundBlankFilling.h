#pragma once

#include <QStringList>

class TEPrescription;
class TNHISDispensation;
class TPrescription;

// Writes an electronic prescription onto the fund's blank, whose patient is set: booklet, protocol, and up to
// three lines with their lots. Answers a sentence for each medicine that didn't come onto it whole.
QStringList FillFundBlank(TPrescription& Blank, const TNHISDispensation& Dispensation);
QStringList FillFundBlank(TPrescription& Blank, const TEPrescription& Prescription);

void TellWhatIsMissing(const QStringList& Sentences); // once; nothing without any
