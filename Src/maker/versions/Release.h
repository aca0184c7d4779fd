#pragma once

#include "Library/system/FileVersion.h"

// The newest version of the program, as the maker announces it.
struct TTVN2ReleaseVersionInfo {
    TVersionNumbers Latest{}, Running{};
    QString ReleaseDate; // as he writes it
    QString InstallerAddress;

    bool IsNewer() const { return Latest > Running; }
};

TVersionNumbers RunningVersion();
QString VersionText(const TVersionNumbers& Version); // all four numbers

// Call it in the main thread; then any thread may call FetchRelease, which raises when there is no answer, or
// nobody vouches for it.
QString GetReleaseInfoAddress();
TTVN2ReleaseVersionInfo FetchRelease(const QString& Address);
