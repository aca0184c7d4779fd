#pragma once

#include "Platform/db/Routines.h"

class TSaleDocument;

// The doctor and the patient of a prescription, as the layouts of all blanks name them.
TParams BlankPeople(const TSaleDocument& Sale);
