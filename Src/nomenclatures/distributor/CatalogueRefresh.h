#pragma once

#include <QString>

#include <functional>

// Brings the pharmacy's copy of the distributor's catalogue up to date: from his order server, or with a file
// of his goods that the user has picked. One workstation at a time does so, and all others see it. Raises
// when another one is at it, and when the files can't be fetched or taken over.
void RefreshDistributorCatalogue(const QString& PickedGoodsFile = {});

// Set while the workstation talks to the distributor's order server, which takes one conversation at a time.
extern bool DistributorChannelBusy;

// Who knows the server fills this in when the program starts. The files come into the program's folder.
extern std::function<void()> DownloadDistributorCatalogue;
