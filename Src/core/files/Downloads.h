#pragma once

#include <QString>

class TDVExecWaitForm;

// Files from the web. Nothing comes from a cache of this computer, a file appears only when it is whole, and
// a failure is a false answer: the caller knows what to tell the user.

bool IsURLReachable(const QString& Address, int ReadTimeoutMs);

// Makes an address one that no cache on the way has seen; empty unless the local settings ask for it.
QString GetNoCacheURLSuffix();

// The wait window, where there is one, shows how far it is.
bool DownloadURLToFile(const QString& Address, const QString& FileName, TDVExecWaitForm* Wait = nullptr);

// A path on the maker's server, with the text in front while it lasts. What comes from there gets unpacked
// and run, so it counts only when it has the digest that stands beside it, under the same path with
// ".sha256".
bool DownloadFromUpdateServer(const QString& Path, const QString& FileName, const QString& ProgressText = {});

// Any kind of archive, over what is in the folder already.
bool ExtractArchive(const QString& Archive, const QString& Folder, const QString& Password = {});
