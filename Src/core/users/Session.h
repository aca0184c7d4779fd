#pragma once

// Who works at this workstation; -1 when nobody is logged in. From SetCurrentUser on, HasRight answers for
// that user, and the next login offers his name first.
int GetCurrentUserID();
void SetCurrentUser(int ID);
