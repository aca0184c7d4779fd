#pragma once

// The two calculators of the health fund's prices: what would the patient pay? They can sell what they have
// priced, as a prescription of nobody yet that is completed later from the list.

void ExecutePrescriptionCalc();      // the three lines of a blank
void ExecutePrescriptionPriceCalc(); // a list of any length; window after window, until one is given up
void ExecuteOnePrescriptionPriceCalc();
