#pragma once

#include "Src/sale/entry/EntryRules.h"

class TSaleLinesGrid;

// The rules for lines of a veteran's prescription: medicines of his list, each with its diagnosis and its
// days of therapy, at no more than the fund's price.
TEntryRules VeteranEntryRules();
TSaleLinesGrid* NewVeteranLinesGrid(TSale& Sale); // with columns for the patient's share and the fund's
