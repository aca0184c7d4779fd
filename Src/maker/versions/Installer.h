#pragma once

struct TTVN2ReleaseVersionInfo;

// Fetches the installer of the new version, starts it and ends this program, which it replaces. Only what the
// maker's server vouches for is started. The user is told of every failure; then the answer is false.
bool DownloadAndStartUpdate(const TTVN2ReleaseVersionInfo& Release);
