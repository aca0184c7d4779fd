#pragma once

#include <QString>

// Files from the web. Nothing comes from a cache of this computer, a file appears only when it is whole, and
// a failure is a false answer: the caller knows what to tell the user. What takes long in front of him he may
// give up: a wait window that stands there shows how far it is and gets a button for that.

QString EnsureTrailingSlash(const QString& Address);

bool IsURLReachable(const QString& Address, int ReadTimeoutMs);

// Makes an address one that no cache on the way has seen; empty unless the local settings ask for it.
QString GetNoCacheURLSuffix();

bool DownloadURLToFile(const QString& Address, const QString& FileName);

// Does what is sent there cross the network unprotected?
bool IsReachedInTheClear(const QString& Address);

// What gets unpacked and run counts only when it has the SHA-256 digest that a text vouches for, and that
// text only when it comes over https or from this computer. Without a digest the one counts that stands
// beside the file, under the same address with ".sha256". These raise, and may run in any thread.
QByteArray FetchVouchingText(const QString& Address);
void DownloadVouchedFile(const QString& Address, const QByteArray& HexDigest, const QString& FileName);
void DownloadVouchedFile(const QString& Address, const QString& FileName);
QByteArray FetchDigest(const QString& Address);                       // of the file at that address
bool HasDigest(const QString& FileName, const QByteArray& HexDigest); // false without the file

// Such a file from a path on the maker's server, with the text in front while it lasts.
bool DownloadFromUpdateServer(const QString& Path, const QString& FileName, const QString& ProgressText = {});

// Any kind of archive, over what is in the folder already. With a limit it ends as soon as the folder's files
// are larger together.
enum class TArchiveFolders { Kept, Dropped };
bool ExtractArchive(const QString& Archive, const QString& Folder, const QString& Password = {},
                    TArchiveFolders Folders = TArchiveFolders::Kept, qint64 SizeLimit = 0);
bool PackArchive(const QString& FileName, const QString& Archive); // of the kind that its ending says
