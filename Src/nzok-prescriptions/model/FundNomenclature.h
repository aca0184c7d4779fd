#pragma once

#include <QDate>

// Single answers from the fund's lists of diseases and medicines.

QString GetDiseaseNameByMKB(const QString& MKB); // as typed; empty unless the disease is active
bool IsDrugDiseaseLinked(const QString& NZOKCode, const QString& MKB);

// Pairs that the fund no longer pays for. Deleting is a unit of work, or joins the one that runs.
bool IsInactiveDrugDisease(const QString& NZOKCode, const QString& MKB);
void DeleteInactiveDrugDisease(const QString& NZOKCode, const QString& MKB);

int GetNZOKCodeQuantityLeft(const QString& NZOKCode); // in the fund's store, of all articles with that code

// Among the active medicines that are free of charge; empty when there is none.
QString GetLowestFreeNZOKCode();
QString GetHighestFreeNZOKCode();

// A correction of the fund's update of that day; one without an index is known by its file. In a chain the
// centre applies them.
bool IsNZOKUpdateFixApplied(const QString& FileName, int FixIndex, QDate UpdateDate);

// Lets the user choose among what the fund's store holds for a disease. False when he gives up, or has been
// told that nobody may move the article.
bool SelectStockArticleForDisease(const QString& MKB, QString& NZOKCode);

bool MayMoveForFund(int ArticleID); // not while it is counted, or locked by the chain, which the user is told
