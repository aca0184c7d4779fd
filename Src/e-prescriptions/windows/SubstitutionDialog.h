#pragma once

#include "Src/e-prescriptions/dispensing/Dispensation.h"

// Asks whether an article is given in place of a medicine of the prescription, of which, and why. False when
// the user gave up, or the doctor allows none to be replaced. The dialog proposes the first selected medicine
// whose sequence the sale has not Served yet.
bool ExecuteNHISSubstitutionDialog(const TNHISPrescription& Prescription, int ArticleID,
                                   const QStringList& Served, std::optional<TNHISSubstitution>& Substitution);
