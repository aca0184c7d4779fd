#include "Src/core/ProgramClock.h"

std::function<QDateTime()> ProgramClock = [] { return QDateTime::currentDateTime(); };
