#pragma once

#include "Src/e-prescriptions/dispensing/Dispensation.h"

// Asks whether an article is given in place of a medicine of the prescription, of which, and why. False when
// the user gave up, or the doctor allows none to be replaced. It proposes the first that is selected
// and not among the sequences that the sale has Served.
bool ExecuteNHISSubstitutionDialog(const TNHISPrescription& Prescription, int ArticleID,
                                   const QStringList& Served, std::optional<TNHISSubstitution>& Substitution);
