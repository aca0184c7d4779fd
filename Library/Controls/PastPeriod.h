#pragma once

#include "Library/Controls/DVObjectControls.h"

// For the date pickers that ask for days gone by, as reports do. A day typed without its year lies at most
// four months ahead there, where debts fall due: in January "01.10" begins the last quarter.
void LookBack(TDVObjectDateTimePicker& Picker);

// The same for a period. Its end isn't taken back behind its start: in June "01.01" to "31.12" is this year.
// One that LooksAhead, to what falls due, is the first such day since the start, whatever year stood there.
void LookBack(TDVObjectDateTimePicker& Start, TDVObjectDateTimePicker& End);
