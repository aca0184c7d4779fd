#pragma once

// Other workstations change the general settings and the users' rights while this one works. An open document
// ends as it was begun; the next one is made with the new ones.

inline constexpr char SettingsEvent[] = "SETTINGS"; // of the database, after such a change

void NoteNewSettings(); // the event has come

// Takes them over before a document begins, and whenever none is open. Raises when the user may no longer
// work. False when there was nothing new.
bool TakeNewSettings();

void CheckRightToWork(int UserID); // raises when he has none
