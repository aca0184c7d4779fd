#pragma once

// The two calculators for the health fund's prices: they tell what the patient would pay. They can also sell
// the medicines, as a prescription without patient and doctor that is completed later from the list.

void ExecutePrescriptionCalc();      // has the three lines of a blank
void ExecutePrescriptionPriceCalc(); // has a list of any length; window follows window until one is given up
void ExecuteOnePrescriptionPriceCalc();
