#pragma once

#include <QDateTime>

#include <functional>

// The clock that documents, rights and logs go by. It is the workstation's own until the fiscal rules put a
// corrected one in its place.
extern std::function<QDateTime()> ProgramClock;

inline QDateTime N18Now()
{
    return ProgramClock();
}
inline QDate N18Date()
{
    return N18Now().date();
}
