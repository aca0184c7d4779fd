#pragma once

#include <QDate>

class TArticle;

// Single answers from the fund's lists of diseases and medicines.

// As typed; empty unless the disease was active on that day.
QString GetDiseaseNameByMKB(const QString& MKB, QDate Day);

// What the user is told of a medicine, loaded for that day, that the fund's list doesn't have then; else
// nothing.
QString WhyNotListed(const TArticle& Article, QDate Day);

// The fund no longer pays for that pair.
bool IsInactiveDrugDisease(const QString& NZOKCode, const QString& MKB);

// A correction of the fund's update of that day; one without an index is known by its file. In a chain the
// centre applies them.
bool IsNZOKUpdateFixApplied(const QString& FileName, int FixIndex, QDate UpdateDate);

bool MayMoveForFund(int ArticleID); // not while it is counted, or locked by the chain, which the user is told
