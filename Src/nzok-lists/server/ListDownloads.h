#pragma once

#include <QCoreApplication>
#include <QDate>

#include <functional>

// Fetching what the maker's server keeps beside the fund's lists.

// These two fetch a list and take it over at once. They raise when they fail.
void DownloadNHIFSUGroupList(); // codes of sulfonylureas
void DownloadNHIFXlsInfo();     // the fund's notes to its medicines
void RenewFundNotes();          // fetches the notes in the background, if the pharmacy wants them

// Fetches the fund's list as a spreadsheet beside the
// program. False when it didn't arrive; an older one stays.
bool DownloadFundDrugList();

// Fetches in the background the list of half-months for which an update is expected. Then runs if it comes,
// and is whole.
void RenewRequestedPeriods(QObject* Owner = qApp, const std::function<void()>& Then = {});

// Asks the server in the background whether lists are due. If so, the user is asked when no window is open.
void CheckFundUpdates();
