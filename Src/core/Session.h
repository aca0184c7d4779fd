#pragma once

// Who works at this workstation now; -1 when nobody is logged in.
int GetCurrentUserID();
void SetCurrentUser(int ID);
