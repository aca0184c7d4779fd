#pragma once

#include <QDateTime>

// The fund publishes its lists of medicines, diagnoses and prices for periods of half a month, and the
// pharmacy keeps each as it was. A period is known by its ID; -1 is none. The prices of a period are read
// with GetNZOKPriceLimits and GetNZOKReimbursementByCode.

int GenerateNHIFPeriod(QDate Start, QDate End); // finds or adds it; a unit of work
int FindNHIFPeriod(QDate Start, QDate End);
bool NHIFPeriodStartsOn(QDate Day);     // one that has brought a list
int GetNHIFPeriodIDForDate(QDate Day);  // that holds the day
bool IsBeforeAllNHIFPeriods(QDate Day); // false in a pharmacy that has none

int FindPreviousNHIFPeriodWithArticles(QDate Day); // that brought a list of medicines and ended before it
bool HasNHIFArticleHistory(int PeriodID);

void GetNHIFPeriodDates(int PeriodID, QDate& Start, QDate& End); // leaves them when there is no such period
QString FormatNHIFPeriod(int PeriodID);                          // "01.03.2026 - 15.03.2026"

bool IsBeforeCurrentHalfMonth(QDate Day);

// The half-months for which the fund has announced an update, from the list that lies beside the program.
void LoadRequestedPeriods();
void LoadRequestedPeriods(const QString& FileName);
bool HalfMonthHasNoPendingUpdate(QDate Day); // none was announced, or it has been applied

// What the fund's lists say at present about a code.
QString GetNHIFXlsInfoText(const QString& NZOKCode);
bool IsInNHIFSUGroup(const QString& NZOKCode); // a sulfonylurea
