#pragma once

#include <QStringList>

// An article as messages name it: its number, the fund's code if it has one, and its name. Empty when there
// is no such article.
QString FormatArticleIdentity(int ArticleID);

// For articles that are made without their window: tells which of the names others have already, and asks
// whether to go on.
bool ConfirmArticleNames(const QStringList& Names);
