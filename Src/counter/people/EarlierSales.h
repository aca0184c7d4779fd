#pragma once

#include "Src/documents/FundBlank.h"

#include <QColor>

// The window keeps its own settings for each of these, under its number.
enum class EEarlierSales { OfFund, Free, OfVeteran };

// Lets the user choose one of the latest sales of a kind to a person. Answers the sale's ID, or -1.
int ExecutePatientPrescriptionsInfo(int CustomerID, EEarlierSales Mode);

// The colour of the paper of a prescription of the fund; invalid for a white one.
QColor PrescriptionColour(TFundBlank Blank, int PartID);
