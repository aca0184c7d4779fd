#pragma once

// Who worked when: the last start and end of the program at each workstation, and every work period of every
// user. All times are the server's.

void RecordLoginStats();  // the program starts
void RecordLogoutStats(); // and ends; so does the current user's work period

// The user's work period ends, and the next one begins.
void WriteLoginInfo(int UserID);
