#pragma once

#include <QDate>
#include <QString>

// What the maker's server keeps beside the fund's lists, and how the program comes by it.

// Fetched and taken over at once. They raise.
void DownloadNHIFSUGroupList(); // codes of sulfonylureas
void DownloadNHIFXlsInfo();     // the fund's notes to its medicines
void RenewFundNotes();          // the same in the background, where the pharmacy wants them

// Beside the program: the fund's list as a spreadsheet. False when it didn't arrive; an older one stays.
bool DownloadFundDrugList();

// The half-months for which an update is expected. The file arrives in the background.
void RenewRequestedPeriods();

// Asks the server in the background whether lists are due, and then the user, when no window is open.
void CheckFundUpdates();
