#pragma once

#include <QStringList>

// The sample pharmacy, and the same after three busy years (see large-pharmacy.sql). No step from scan to
// receipt may take more than one and a half times as long in the large one.
enum class EPharmacy { Sample, Large };

// The pharmacy's file in the build folder. The large one is made when it is missing, or older than the sample
// or its script.
QString PharmacyFile(EPharmacy Which);

// Connects the program to a copy of the pharmacy, loads its settings and logs the manager in. Does nothing
// when that pharmacy is open already.
void OpenPharmacy(EPharmacy Which);

// Clears the old versions of rows that a preparation has changed. Otherwise the next reader would do it, and
// the time would be measured.
void ClearOldVersions(const QStringList& Tables);
