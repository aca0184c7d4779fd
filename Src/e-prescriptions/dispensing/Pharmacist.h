#pragma once

#include "Src/e-prescriptions/messages/NHISMessages.h"

// The pharmacist in whose name the health system is spoken to: the one with
// that number, or without a number the user at work. Where his number or his
// regional chamber is unknown the user is asked, once; giving up raises EAbort.
TNHISPharmacist EnsureNHISPharmacistData(const QString& UIN = {});

void EditNHISPharmacistData(); // those of the user at work
