#pragma once

class TEPrescription;
class TNHISDispensation;
class TSaleHost;

// Writes an electronic prescription into the window of a new sale: its people, its date and its lines, and on
// the fund's blank also its numbers and diagnoses. The window tells once what it couldn't take.
void FillSale(TSaleHost& Host, const TNHISDispensation& Dispensation);
void FillSale(TSaleHost& Host, const TEPrescription& Prescription);

// Both kinds of sale publish their pharmacist under this name.
inline constexpr char PharmacistProperty[] = "PharmacistUIN";
