#pragma once

#include "Src/nzok-prescriptions/rules/FundRule.h"

// The chapters of the fund's rules, by the files that hold them. FundRules.cpp puts them in order.

// PumpLimits.cpp:
TFundChapter PumpLimits();

// HeadRules.cpp:
TFundChapter PeopleAndNumbers();
TFundChapter PrescriptionDates();
TFundChapter RequiredData();

// ProtocolRules.cpp:
TFundChapter ProtocolHead();
TFundChapter ProgrammeMedicines();

// BlankRules.cpp:
TFundChapter BlankComposition();
TFundChapter ChronicParts();
TFundChapter AmbulatorySheet();

// LineRules.cpp:
TFundChapter LineByLine();

// HistoryRules.cpp:
TFundChapter MedicinesInHalfMonth();
TFundChapter MedicinesLately();
TFundChapter ProtocolLately();
TFundChapter SubstanceUnderOneDiagnosis();
TFundChapter KindOfDiabetes();
TFundChapter SameSubstance();
TFundChapter UnexpiredPeriods();

// ProductRules.cpp:
TFundChapter Glucometers();
TFundChapter WithdrawnPositions();
TFundChapter Ostomy();
TFundChapter OstomyAllowance();
TFundChapter DevicesAndDuration();

// DiagnosisRules.cpp:
TFundChapter DiagnosesOfOneSex();
TFundChapter PaidOnPrescriptionDate();
TFundChapter PaidOnSaleDate();
TFundChapter CertifiedDiagnoses();
TFundChapter ShortDiagnoses();
TFundChapter Appendix6();

// CombinationRules.cpp:
TFundChapter Sulfonylureas();
TFundChapter COPDCombinations();
