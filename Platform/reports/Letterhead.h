#pragma once

#include <QString>

// Whose printouts these are. It stands above the title of every report and list that has one.
inline QString Letterhead;
