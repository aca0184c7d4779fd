#pragma once

#include <QStringList>

// An article in a message: its code, that of the fund where it has one, and its name. Empty when there is
// none.
QString FormatArticleIdentity(int ArticleID);

// Before articles are made without their window: tells which of their names others have already, and asks.
bool ConfirmArticleNames(const QStringList& Names);
