#pragma once

#include <QString>

#include <optional>

// An installer runs as an administrator, the program later doesn't. So the installer calls it with the word
// --hand-over: the user of this desktop gets the folder around the program's own and its key of the registry,
// and all others are kept out. Who got them before keeps them. Answers the exit code; nothing when the
// program is to start as usual.
std::optional<int> RunAsHandover(int Count, char** Words, const QString& RegistryKey);
