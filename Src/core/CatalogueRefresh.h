#pragma once

#include <QString>

#include <functional>

// The pharmacy's copy of the distributor's catalogue: goods, promotions and producers. One workstation at a
// time brings it up to date, and all others see that it does. Raises when another one is at it, and when the
// files can't be fetched or taken over.
void RefreshDistributorCatalogue();

// Set while the workstation talks to the distributor's order server, which takes one conversation at a time.
extern bool DistributorChannelBusy;

// Who knows the server and the tables fills these in when the program starts. The files come into the
// program's folder.
using TCatalogueProgress = std::function<void(const QString& Text, int Total, int Done)>;
extern std::function<void()> DownloadDistributorCatalogue;
extern std::function<void(const TCatalogueProgress& Progress)> ImportDistributorCatalogue;
