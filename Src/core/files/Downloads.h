#pragma once

#include <QString>

// Files from the web. Nothing comes from a cache of this computer, a file appears only when it is whole, and
// a failure is a false answer: the caller knows what to tell the user. What takes long he may give up: a wait
// window shows how far it is and has a button for that.

QString EnsureTrailingSlash(const QString& Address);

bool IsURLReachable(const QString& Address, int ReadTimeoutMs);

// What is added to an address so that no cache on the way
// has seen it; empty unless the local settings ask for it.
QString GetNoCacheURLSuffix();

bool DownloadURLToFile(const QString& Address, const QString& FileName);

// Does what is sent to this address cross the network unprotected?
bool IsReachedInTheClear(const QString& Address);

// What gets unpacked and run counts only when its SHA-256 digest is the one in a text that vouches for it,
// and that text only when it comes over https or from this computer. Where no digest is given, it is fetched
// from beside the file, under the same address with ".sha256". These raise, and may run in any thread.
QByteArray FetchVouchingText(const QString& Address);
void DownloadVouchedFile(const QString& Address, const QByteArray& HexDigest, const QString& FileName);
void DownloadVouchedFile(const QString& Address, const QString& FileName);
QByteArray FetchDigest(const QString& Address);                       // of the file at that address
bool HasDigest(const QString& FileName, const QByteArray& HexDigest); // false without the file

// Fetches a vouched file from a path on the maker's server, and shows the text meanwhile.
bool DownloadFromUpdateServer(const QString& Path, const QString& FileName, const QString& ProgressText = {});
