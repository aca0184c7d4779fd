#pragma once

#include <QString>

class TSettingsPages;

// The diagnoses in a patient's electronic booklet, fetched and shown; the type is a key of NHIS_CL004.
void ShowNHISBookletDiagnoses(int IdentifierType, const QString& Identifier, const QString& PatientName);

// Asks for a prescriber and checks him, with the signature as it is entered.
void TestPrescriberCheck(TSettingsPages& Pages);
