#pragma once

#include "Library/Controls/KeyedItems.h"

// Names of users, and the registration numbers (UIN) of pharmacists that stand on the fund's prescriptions.

QString GetUserName(int UserID);

TKeyItems CurrentStaff(); // all but groups and former employees
bool MayWork(int UserID); // is of the staff, and has the right to the program

// A window stays open when its user is dismissed or loses
// a right. Raises then; ask inside the unit that saves.
void CheckStillAllowed(int Right, const QString& What);

// The pharmacist's name, or that of the other user where nobody has the number.
QString GetUserNameByUIN(const QString& UIN, int OtherwiseUserID);
bool FindUserByUIN(const QString& UIN, int& ID, QString& Name);

// The number on the last prescription that the current user sold: offered for the next one.
QString GetLastPharmacistUINOfCurrentUser();
