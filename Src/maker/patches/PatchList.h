#pragma once

#include <QStringList>

// The patches that the maker has published, as far as they are for this version of the program, without those
// that a newer one makes needless.
QStringList ReadPatchList(const QByteArray& Xml, const QString& Version);

// Fetches that list from the server's folder, in any thread.
QStringList FetchPatchList(const QString& ServerFolder, const QString& Version, const QString& NoCache);

// Does it bring the database from this version of the program, or from any, to a newer one? tools/patch names
// it so.
bool BringsNewVersion(const QString& Patch, const QString& From = {});

QString NoCacheQuery(); // makes an address one that no cache on the way has seen
