#pragma once

// Asks for the password that guards the administrator's functions; true when the user gave it.
bool CheckAdminPassword();
