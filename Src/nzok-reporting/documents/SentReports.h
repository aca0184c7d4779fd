#pragma once

#include <QDate>
#include <QString>

// Report files on their way to the fund by the tool server. The fund's number of the last one stands in
// RZOK_SERVICES, by the document of its period.

QDate PeriodOfReportFile(const QString& FileName); // the first day; none in another file
void SendReportFile(int DocumentID, const QString& FileName);
void ShowSentReport(int DocumentID); // what the fund says about it
