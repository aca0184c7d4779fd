#pragma once

#include "Src/e-prescriptions/dispensing/Dispensation.h"

// Asks whether an article is given in place of a medicine of the prescription, of which, and why. False when
// the user gave up, or the doctor allows none to be replaced.
bool ExecuteNHISSubstitutionDialog(const TNHISPrescription& Prescription, int ArticleID,
                                   std::optional<TNHISSubstitution>& Substitution);
