#pragma once

#include "Src/documents/FundBlank.h"

#include <QColor>

// Each keeps its own settings under its number.
enum class EEarlierSales { OfFund, Free, OfVeteran };

// Lets the user choose one of the latest sales of that kind to a person. Its ID, or -1.
int ExecutePatientPrescriptionsInfo(int CustomerID, EEarlierSales Mode);

// The colour of the paper of a prescription of the fund; invalid for a white one.
QColor PrescriptionColour(TFundBlank Blank, int PartID);
