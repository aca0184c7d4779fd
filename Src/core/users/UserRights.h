#pragma once

#include "Src/core/users/Rights.h"

#include <QDateTime>
#include <QSet>
#include <QString>

// What users may do. Every right has a number, its row in OBJECT. A user holds the rights that he or a group
// above him is granted. One denial on that way, or one grant outside its period, takes the right from him.

// Both read the grants as they are now.
QSet<int> RightsOf(int UserID);
bool UserHasRight(int UserID, int Right);

// Menus and windows ask all the time, so a user's grants are kept in memory from login to login. HasRight
// answers for the user of the last LoadRightsCache; a grant for a period begins and ends by the clock.
void LoadRightsCache(int UserID);
bool HasRight(int Right);
QDateTime NextChangeOfRights(); // when the next of those periods begins or ends; invalid where none does

// From now on actions ask HasRight; until somebody logs in, those that need a right are off.
void InstallRights();

// The user with all groups above him, to be put behind "USER_ID": "=17" or " IN (17,5,2)".
QString BuildUserIdClause(int UserID);

// A right for a new report, granted to administrators and pharmacists.
int CreateReportRight(int ParentID, const QString& Name, const QString& Comment);

// Every row of users, rights and grants carries a number made of two of its columns.
int RightsCheckValue(int ID, int OtherID);

// False when somebody has changed those rows without the program.
bool CheckRightsIntegrity();
