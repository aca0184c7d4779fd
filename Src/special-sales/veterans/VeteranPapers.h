#pragma once

#include "Src/counter/people/PatientField.h"

class TSale;

// The patient is found by his personal number or his booklet as well, and added when the pharmacy doesn't
// know him.
TPersonRules VeteranPatient(TCustomer& Patient);

// The fields for what a veteran shows at the counter.
QWidget* NewPatientsPapers(TSale& Sale);      // booklet and certificate
QWidget* NewPrescriptionsPapers(TSale& Sale); // the doctor's own numbers
