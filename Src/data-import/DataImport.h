#pragma once

#include "Platform/settings/Secret.h"
#include "Src/core/named-settings/EnvironmentVariables.h"

// A pharmacy that comes from another program brings its goods, people, stock and past sales along.

// Guards the import, and opens the archive of the other program's export module.
inline const TEnvVar<TSecret> DataImportCode{"DataImportCode", TSecret("Vb7kLmQ2xRt9WnPc4Z")};

// Takes over what another program has, in place of all that this one has: wholly, or not at all. True when it
// was done: then the program should connect anew, since it still searches as in an empty database.
bool ImportFromOtherProgram();
