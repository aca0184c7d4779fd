#pragma once

#include <QString>

// A text file for each day in the folder Logs beside the program's own, for what must not interrupt the user.
QString GetDailyLogFileName(); // the folder is there when this returns

// Never raises: where even the log fails, there is nobody left to tell.
void WriteDailyLog(const QString& Line);
