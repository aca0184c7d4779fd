#pragma once

// A property of the date pickers that ask for days gone by, as reports do. A day typed without its year lies
// at most four months ahead there, where debts fall due: in January "01.10" begins the last quarter.
constexpr char LooksBack[] = "LooksBack";
