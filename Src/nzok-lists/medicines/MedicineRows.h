#pragma once

#include "Src/nzok-lists/files/ListWork.h"

// The fund's list of medicines, as it stands in its newer and in its older file.
TListWork Medicines(std::unique_ptr<TTextRows> Reader, QDate Date);
TListWork OldMedicines(std::unique_ptr<TTextRows> Reader);

// What the medicines of a half-month are called, for its reports.
TListWork MedicineNames(std::unique_ptr<TTextRows> Reader, QDate Date);
