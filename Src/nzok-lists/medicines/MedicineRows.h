#pragma once

#include "Src/nzok-lists/files/ListWork.h"

// The fund's list of medicines, in its newer and in its older form.
TListWork Medicines(std::unique_ptr<TTextRows> Reader, QDate Date);
TListWork OldMedicines(std::unique_ptr<TTextRows> Reader);

// The names that medicines had in a half-month, for its reports.
TListWork MedicineNames(std::unique_ptr<TTextRows> Reader, QDate Date);
