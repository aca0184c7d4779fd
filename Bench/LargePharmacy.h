#pragma once

#include <QStringList>

// The sample pharmacy, and the same after three busy years (large-pharmacy.sql tells what it holds). No step
// from scan to receipt may take more than one and a half times as long in the second.
enum class EPharmacy { Sample, Large };

// The file in the build folder; the large one is made when it is missing or older than the sample or its
// script.
QString PharmacyFile(EPharmacy Which);

// Connects the program to a copy of it, with its settings loaded and the manager logged in. Costs nothing
// when that one is open already.
void OpenPharmacy(EPharmacy Which);

// What a preparation changed leaves old versions of its rows behind. The next reader clears them away, which
// is no part of what is measured.
void ClearOldVersions(const QStringList& Tables);
