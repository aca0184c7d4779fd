#include "Src/nzok-prescriptions/periods/FundPeriods.h"

#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"

#include <QCoreApplication>
#include <QFile>

namespace {

constexpr int MostRequestedPeriods = 5;

QList<QDate> RequestedPeriods; // by their first days

int FirstPeriodOf(const QString& Sql, const TParams& Params)
{
    const QVariant ID = GetQueryValue(Sql, Params);
    return ID.isNull() ? -1 : ID.toInt();
}

QDate HalfMonthStart(QDate Day)
{
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    return First;
}

} // namespace

int GenerateNHIFPeriod(QDate Start, QDate End)
{
    int ID = -1;
    ChangeDatabase({}, [&] {
        ID = FirstPeriodOf("SELECT NHIF_PERIOD_ID FROM SP_GENERATE_NHIF_PERIOD(:FIRST_DAY, :LAST_DAY)",
                           {{"FIRST_DAY", Start}, {"LAST_DAY", End}});
    });
    return ID;
}

int FindNHIFPeriod(QDate Start, QDate End)
{
    return FirstPeriodOf("SELECT ID FROM NHIF_PERIOD WHERE START_DATE = :FIRST_DAY AND END_DATE = :LAST_DAY",
                         {{"FIRST_DAY", Start}, {"LAST_DAY", End}});
}

bool NHIFPeriodStartsOn(QDate Day)
{
    return QueryHasRows("SELECT ID FROM NHIF_PERIOD WHERE START_DATE = :DAY AND IS_KEPT IS DISTINCT FROM 'T'",
                        {{"DAY", Day}});
}

int GetNHIFPeriodIDForDate(QDate Day)
{
    return FirstPeriodOf("SELECT PERIOD_ID FROM SP_GET_NHIF_PERIOD(:DAY)", {{"DAY", Day}});
}

bool IsBeforeAllNHIFPeriods(QDate Day)
{
    const QDate First = GetQueryValue("SELECT MIN(START_DATE) FROM NHIF_PERIOD").toDate();
    return First.isValid() && Day < First;
}

int FindPreviousNHIFPeriodWithArticles(QDate Day)
{
    return FirstPeriodOf(R"(
        SELECT FIRST 1 P.ID
        FROM NHIF_PERIOD P
        WHERE P.END_DATE < :DAY AND EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST H WHERE H.NHIF_PERIOD_ID = P.ID)
        ORDER BY P.START_DATE DESC)",
                         {{"DAY", Day}});
}

bool HasNHIFArticleHistory(int PeriodID)
{
    return QueryHasRows("SELECT FIRST 1 ID FROM NHIF_ART_NZOK_HIST WHERE NHIF_PERIOD_ID = :ID",
                        {{"ID", PeriodID}});
}

void GetNHIFPeriodDates(int PeriodID, QDate& Start, QDate& End)
{
    const QVariantList Days =
        GetQueryValue("SELECT START_DATE, END_DATE FROM NHIF_PERIOD WHERE ID = :ID", {{"ID", PeriodID}})
            .toList();
    if (Days.isEmpty())
        return;
    Start = Days[0].toDate();
    End = Days[1].toDate();
}

QString FormatNHIFPeriod(int PeriodID)
{
    QDate Start, End;
    GetNHIFPeriodDates(PeriodID, Start, End);
    return Start.isValid() ? FormatDateTime("dd.mm.yyyy", Start) + " - " + FormatDateTime("dd.mm.yyyy", End)
                           : QString();
}

bool IsBeforeCurrentHalfMonth(QDate Day)
{
    return Day < HalfMonthStart(N18Date());
}

bool LoadRequestedPeriods()
{
    return LoadRequestedPeriods(QCoreApplication::applicationDirPath() + "/req_periods.ini");
}

// Reads the first day of a period from each line, down to
// the end mark. Without the mark the file is not complete.
bool LoadRequestedPeriods(const QString& FileName)
{
    RequestedPeriods.clear();
    QFile File(FileName);
    const QString Text = File.open(QIODevice::ReadOnly) ? QString::fromLatin1(File.readAll()) : QString();
    const qsizetype Mark = Text.indexOf("-->");
    if (Mark < 0)
        return false;
    for (const QString& Line : Text.left(Mark).split('\n'))
        if (const QDate Day = QDate::fromString(Line.trimmed(), "dd.MM.yyyy"); Day.isValid())
            RequestedPeriods << Day;
    if (RequestedPeriods.size() > MostRequestedPeriods)
        RequestedPeriods = RequestedPeriods.last(MostRequestedPeriods);
    return true;
}

bool HalfMonthHasNoPendingUpdate(QDate Day)
{
    const QDate Start = HalfMonthStart(Day);
    return !RequestedPeriods.contains(Start) || NHIFPeriodStartsOn(Start);
}

QString GetNHIFXlsInfoText(const QString& NZOKCode)
{
    if (NZOKCode.trimmed().isEmpty())
        return {};
    return GetQueryValue("SELECT INFO_TEXT FROM NHIF_XLS_INFO WHERE NZOK_CODE = :CODE", {{"CODE", NZOKCode}})
        .toString();
}

bool IsInNHIFSUGroup(const QString& NZOKCode)
{
    return QueryHasRows("SELECT 1 FROM NHIF_SU_GROUP WHERE NZOK_CODE = :CODE", {{"CODE", NZOKCode}});
}
