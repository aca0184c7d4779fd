#pragma once

#include <QStringList>

// The patches that the maker has published, as far as they are for this version of the program, without those
// that a newer one makes needless.
QStringList ReadPatchList(const QByteArray& Xml, const QString& Version);

// Fetches that list from the server's folder, in any thread.
QStringList FetchPatchList(const QString& ServerFolder, const QString& Version, const QString& NoCache);

QString NoCacheQuery(); // makes an address one that no cache on the way has seen
