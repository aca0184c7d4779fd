#include "Src/partners/agency/ZeroDays.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/partners/agency/AgencyMessages.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/WS/gateway/DrugAgencyCalls.h"

namespace {

struct TZeroDay {
    QDate Day;
    QString Name;
    bool IsNoted, IsRegistered;
};

QList<TZeroDay> ReadZeroDays(const TSespaPeriod& Period)
{
    QList<TZeroDay> Days;
    ForEachRow(DM->MainTransaction,
               R"(SELECT REPORT_DATE, DAY_OF_WEEK, ZERO_DATE_ID, ZERO_REPORT_NO
                  FROM SP_SPR_SESPA_ZERO_DATE(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE))",
               SespaParams(Period), [&](const TStatement& Row) {
                   Days << TZeroDay{Row.Value(0).toDate(), Row.Value(1).toString().trimmed().toLower(),
                                    !Row.Value(2).isNull(), !Row.Value(3).isNull()};
               });
    return Days;
}

// Reports a day without movements. The agency answers 400 for a day that it has already.
QString SendZeroReport(QDate Day)
{
    try {
        return SendIALZeroReport(NewZeroReportRequest(Day)).trimmed().left(20);
    } catch (const EGatewayRefusal& Refusal) {
        if (Refusal.Message().trimmed() != "400")
            throw;
        return "0";
    }
}

} // namespace

TSespaZeroDays CollectSespaZeroDates(const TSespaPeriod& Period)
{
    TSespaZeroDays Found;
    QList<QDate> New;
    for (const TZeroDay& Zero : ReadZeroDays(Period)) {
        ++Found.Count;
        if (!Zero.IsRegistered)
            Found.NotRegistered << Zero.Day.toString("dd.MM.yyyy") + " /" + Zero.Name + '/';
        if (!Zero.IsNoted)
            New << Zero.Day;
    }
    if (!New.isEmpty())
        ChangeDatabase({lkSettings}, [&] { // another workstation may be noting these days, too
            for (const QDate Day : New)
                ExecSQL(R"(INSERT INTO SESPA_ZERO_DATE (ID, REPORT_DATE, REGISTER_DATE)
                           SELECT NEXT VALUE FOR SESPA_ZERO_DATE_ID, CAST(:DAY AS DATE), CAST(:MOMENT AS TIMESTAMP)
                           FROM RDB$DATABASE
                           WHERE NOT EXISTS (SELECT 1 FROM SESPA_ZERO_DATE WHERE REPORT_DATE = :DAY))",
                        {{"DAY", Day}, {"MOMENT", N18Now()}});
        });
    return Found;
}

void RemoveSespaZeroDate(QDate Day)
{
    ExecSQL("DELETE FROM SESPA_ZERO_DATE WHERE REPORT_DATE = :DAY AND ZERO_REPORT_NO IS NULL",
            {{"DAY", Day}});
}

void ReportSespaZeroDates(const TSespaPeriod& Period)
{
    RequireSespaCredentials();
    const TLastingLock Turn(lkAgencyReport);
    QString Refused;
    for (const TZeroDay& Zero : ReadZeroDays(Period)) {
        if (Zero.IsRegistered)
            continue;
        QString No;
        try {
            No = SendZeroReport(Zero.Day);
        } catch (const EGatewayRefusal& Refusal) { // the other days can be told nevertheless
            Refused += "\r\n" + Zero.Day.toString("dd.MM.yyyy") + ": " + Refusal.Message();
            continue;
        } catch (const EError& Failure) {
            throw EError("Грешка при регистриране на нулев период: \r\n" + Failure.Message());
        }
        ChangeDatabase({}, [&] {
            ExecSQL(R"(UPDATE SESPA_ZERO_DATE SET ZERO_REPORT_NO = :NO, REPORTED_DATE = :MOMENT
                       WHERE REPORT_DATE = :DAY)",
                    {{"NO", No}, {"MOMENT", N18Now()}, {"DAY", Zero.Day}});
        });
    }
    if (!Refused.isEmpty())
        throw EError("ИАЛ е отказала нулев период за:" + Refused);
}
