#pragma once

#include <QString>

struct TEDoctor;
struct TEPatient;
struct TNHISPrescription;

// The doctor and the patient of an electronic prescription in the pharmacy's own master data: found by their
// numbers, and added when they are new. Each answers an ID, or -1.

int FindDoctorByUINAndPractice(const QString& UIN, const QString& PracticeNo);
int FindPatientByEGN(const QString& EGN);
int FindForeignPatientByPersonalIDNo(const QString& No); // only among patients without an EGN
int FindPatientByPersonalIDNo(const QString& No);
int FindForeignPatientByNames(const QString& First, const QString& Middle, const QString& Last);

// -1 only when the prescription names nobody.
int FindOrCreateDoctorFromNHIS(const TNHISPrescription& Prescription);
int FindOrCreatePatientFromNHIS(const TNHISPrescription& Prescription);
int FindOrCreateDoctorFromHub(const TEDoctor& Doctor);
int FindOrCreatePatientFromHub(const TEPatient& Patient);
