#pragma once

#include <QDate>

class TArticle;

// Single facts from the fund's lists of diseases and medicines.

// The name of the disease with the typed code. Empty when the disease was not active on that day.
QString GetDiseaseNameByMKB(const QString& MKB, QDate Day);

// A sentence for a medicine that the fund's list doesn't have on that day. The article must be loaded for the
// day. Empty when the list has it.
QString WhyNotListed(const TArticle& Article, QDate Day);

// Whether the fund has stopped paying for this medicine with this diagnosis.
bool IsInactiveDrugDisease(const QString& NZOKCode, const QString& MKB);

// Whether a correction of the fund's update of that day was applied. A correction without an index is known
// by its file. In a chain the centre applies them.
bool IsNZOKUpdateFixApplied(const QString& FileName, int FixIndex, QDate UpdateDate);

// False while the article is being counted or locked by the chain, which the user is told.
bool MayMoveForFund(int ArticleID);
