#pragma once

#include "Library/Controls/KeyedItems.h"

// Names of users, and the registration numbers (UIN) of pharmacists that stand on the fund's prescriptions.

QString GetUserName(int UserID);

TKeyItems CurrentStaff(); // all but groups and former employees
bool MayWork(int UserID); // is of the staff, and has the right to the program

// The pharmacist's name, or that of the other user where nobody has the number.
QString GetUserNameByUIN(const QString& UIN, int OtherwiseUserID);
bool FindUserByUIN(const QString& UIN, int& ID, QString& Name);

// The number on the last prescription that the current user sold: offered for the next one.
QString GetLastPharmacistUINOfCurrentUser();
