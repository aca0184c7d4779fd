#pragma once

// Do we register every sale on a fiscal device, as Ordinance N-18 wants? Fixed when the program starts: only
// the edition 2.5 is for pharmacies outside it.
extern bool N18Mode;
void InitN18Mode();

// The database notes who works on this connection, and since when. Does nothing outside N-18.
void N18Login(int UserID);
void N18Logout();
