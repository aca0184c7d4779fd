#pragma once

#include <QString>

// An article in a message: its code, that of the fund where it has one, and its name. Empty when there is
// none.
QString FormatArticleIdentity(int ArticleID);
