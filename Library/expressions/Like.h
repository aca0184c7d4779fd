#pragma once

#include <QStringView>

// Does the text match the pattern? % stands for any characters, _ for one, [a-dx] for one of these, [^a-d]
// for one that is not between a and d. Letter case counts.
bool MatchLike(QStringView Text, QStringView Pattern);
