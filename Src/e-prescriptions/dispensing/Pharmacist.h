#pragma once

#include "Src/e-prescriptions/messages/NHISMessages.h"

// In whose name the health system is spoken to: the pharmacist of that number, and without one the user at
// work. Where his number or his regional chamber is unknown the user is asked, once; giving up raises EAbort.
TNHISPharmacist EnsureNHISPharmacistData(const QString& UIN = {});

void EditNHISPharmacistData(); // of the user at work
