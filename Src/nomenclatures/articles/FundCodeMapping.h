#pragma once

#include <QStringList>

// The fund gathers its codes of one product under a common
// code. Articles with such codes may replace each other.

QString GetCPRCode(const QString& NZOKCode); // empty for a code that stands alone
QStringList GetNZOKCodesForCPR(const QString& CPRCode);
QList<int> GetMappedNZOKArticleIDs(const QString& CPRCode); // only articles that the pharmacy has
