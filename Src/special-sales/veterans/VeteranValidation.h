#pragma once

#include <QString>

class TSale;

// Asks the user about all for which the fund might refuse a veteran's prescription, one after the other. As
// soon as he wants to stay, it answers the property that he should correct. Empty when he can go on.
QString ValidateVeteranPrescription(const TSale& Sale);
