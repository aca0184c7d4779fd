#pragma once

#include <QString>

class TSale;

// Goes through all for which the fund might refuse a veteran's prescription, and asks the user about each. As
// soon as he wants to stay, it answers the property that he should put right; nothing when he may go on.
QString ValidateVeteranPrescription(const TSale& Sale);
