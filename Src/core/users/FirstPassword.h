#pragma once

// In the database of a new pharmacy nobody has a password. Its first user, the administrator, chooses his
// before anybody logs in; false when he doesn't.
bool EnsureFirstPassword();
