#pragma once

#include <QString>

// What the editors of master data let the user choose from a list.

int PickSalableArticle(); // 0 when he gave up
int PickShelf();
QString PickRegisterCode(const QString& Current); // of the health information system's list of goods

// Articles that are called much like a new one, in words for the user; empty when there are none.
QString DescribeSimilarArticles(const QString& LatinName, const QString& CyrillicName);
