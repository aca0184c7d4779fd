#pragma once

// The user at work is the revenue agency's auditor: he sees everything and may begin nothing. Never set
// outside N-18 mode.
inline bool IsN18AuditorLoggedIn = false;
void SetN18AuditorFlag(int UserID); // after every login

// In N-18 mode the auditor can always log in: before each login his user and its group are made where they
// are missing, and get back their rights and the password that the general settings name.
void EnsureN18AuditorUser();
