#pragma once

#include <QDateTime>

// The fund publishes its lists of medicines, diagnoses and prices for periods of half a month, and the
// pharmacy keeps each as it was. A period has an ID; -1 stands for none. The prices of a period are read with
// GetNZOKPriceLimits and GetNZOKReimbursementByCode.

int GenerateNHIFPeriod(QDate Start, QDate End); // adds a missing one; a unit of work
int FindNHIFPeriod(QDate Start, QDate End);
bool NHIFPeriodStartsOn(QDate Day);     // a period with a list begins on that day
int GetNHIFPeriodIDForDate(QDate Day);  // the period that holds the day
bool IsBeforeAllNHIFPeriods(QDate Day); // false when the pharmacy has no periods

// The last period that brought a list of medicines and ended before that day.
int FindPreviousNHIFPeriodWithArticles(QDate Day);
bool HasNHIFArticleHistory(int PeriodID);

void GetNHIFPeriodDates(int PeriodID, QDate& Start, QDate& End); // unchanged when there is none
QString FormatNHIFPeriod(int PeriodID);                          // "01.03.2026 - 15.03.2026"

bool IsBeforeCurrentHalfMonth(QDate Day);

// Reads the half-months for which the fund has announced an update, from the list beside the program. False
// when there is none, or only a part of it.
bool LoadRequestedPeriods();
bool LoadRequestedPeriods(const QString& FileName);
bool HalfMonthHasNoPendingUpdate(QDate Day); // no update was announced, or it has been applied

// What the fund's lists tell at present about a code.
QString GetNHIFXlsInfoText(const QString& NZOKCode);
bool IsInNHIFSUGroup(const QString& NZOKCode); // a sulfonylurea
