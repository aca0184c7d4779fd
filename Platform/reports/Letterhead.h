#pragma once

#include <QString>

// Tells whose printouts these are, above the title of every report and list that has one.
inline QString Letterhead;
