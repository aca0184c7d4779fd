#pragma once

#include <QStringList>

// The fund gathers its codes of one product under a common code; articles of such codes may replace each
// other.

QString GetCPRCode(const QString& NZOKCode); // empty for one that stands alone
QStringList GetNZOKCodesForCPR(const QString& CPRCode);
QList<int> GetMappedNZOKArticleIDs(const QString& CPRCode); // as far as the pharmacy has them
