#pragma once

// The user at work is the revenue agency's auditor: he sees everything and may begin nothing.
inline bool IsN18AuditorLoggedIn = false;
