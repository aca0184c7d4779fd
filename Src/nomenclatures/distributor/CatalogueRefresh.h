#pragma once

#include <QString>

#include <atomic>
#include <functional>

// Brings the pharmacy's copy of the distributor's catalogue up to date: from his order server, or with a file
// of his goods that the user has picked. Only one workstation at a time does so, and all others show it.
// Raises when another one is at work, and when the files can't be fetched or taken over.
void RefreshDistributorCatalogue(const QString& PickedGoodsFile = {});

// Set while the user talks to the distributor's order server, which takes one conversation at a time: work in
// the background gives way.
extern std::atomic<bool> DistributorChannelBusy;

// Fetches the files of the catalogue into the program's folder. The part of the program that knows the server
// sets this at the start.
extern std::function<void()> DownloadDistributorCatalogue;
