#pragma once

#include "Src/counter/people/PatientField.h"

class TSale;

// Finds the patient by his personal number or his booklet,
// too, and adds him when the pharmacy doesn't know him.
TPersonRules VeteranPatient(TCustomer& Patient);

// Fields for the papers that a veteran shows at the counter.
QWidget* NewPatientsPapers(TSale& Sale);      // booklet and certificate
QWidget* NewPrescriptionsPapers(TSale& Sale); // the doctor's own numbers
