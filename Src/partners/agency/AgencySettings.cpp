#include "Src/partners/agency/AgencySettings.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Scramble.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const QString SespaDateForm = "dd-MM-yyyy HH:mm:ss";
const QDate SespaDayZero(1899, 12, 30);

void WriteSespaRow(const QString& Name, const QString& Data)
{
    ChangeDatabase({lkSettings}, [&] {
        const TParams Row{{"NAME", Name.left(100)}, {"DATA", Data.left(1000)}};
        if (ExecSQL("UPDATE SESPA_SETTINGS SET SETTING_DATA = :DATA WHERE SETTING_NAME = :NAME", Row) == 0)
            ExecSQL(R"(INSERT INTO SESPA_SETTINGS (ID, SETTING_NAME, SETTING_DATA)
                       VALUES (NEXT VALUE FOR SESPA_SETTINGS_ID, :NAME, :DATA))",
                    Row);
    });
}

QString ReadSespaRow(const QString& Name, const std::function<QString()>& Default)
{
    const auto Row =
        OpenQuery("SELECT SETTING_DATA FROM SESPA_SETTINGS WHERE SETTING_NAME = :NAME", {{"NAME", Name}});
    if (!Row->IsEmpty())
        return (*Row)["SETTING_DATA"].AsString();
    const QString Data = Default();
    WriteSespaRow(Name, Data);
    return Data;
}

} // namespace

QString TSespaSetting::operator()() const
{
    const QString Data = ReadSespaRow(Name, Default);
    return IsSecret ? TextToSecret(Data).Reveal() : Data;
}

void TSespaSetting::Write(const QString& Value) const
{
    WriteSespaRow(Name, IsSecret ? SecretToText(TSecret(Value)) : Value);
}

QString OwnLicenceNumber()
{
    return GeneralOptions->LICENCE().section('/', 0, 0).trimmed().section('\\', 0, 0).trimmed();
}

int ReadSespaNumber(const TSespaSetting& Setting)
{
    bool IsNumber = false;
    const int Number = Setting().trimmed().toInt(&IsNumber);
    return IsNumber ? Number : Setting.Default().toInt();
}

QDateTime GetSespaSettingDate(const QString& Name, const QDateTime& Default)
{
    const QString Data = ReadSespaRow(Name, [&] {
        return (Default.isValid() ? Default : SespaDayZero.startOfDay()).toString(SespaDateForm);
    });
    const QDateTime Value = QDateTime::fromString(Data.trimmed(), SespaDateForm);
    if (!Value.isValid())
        throw EConvertError(
            QString("Настройката „%1“ на СЕСПА съдържа „%2“, а това не е дата.").arg(Name, Data));
    return Value.date() == SespaDayZero ? QDateTime() : Value;
}

void SetSespaSettingDate(const QString& Name, const QDateTime& Value)
{
    WriteSespaRow(Name, Value.toString(SespaDateForm));
}

bool SespaCredentialsComplete()
{
    bool IsComplete = true;
    for (const TSespaSetting* Setting :
         {&SespaActorRegNo, &SespaWSClientID, &SespaWSClientPassword, &SespaUsername, &SespaPassword})
        IsComplete &= !(*Setting)().trimmed().isEmpty();
    return IsComplete;
}

void RequireSespaCredentials()
{
    if (SespaActorRegNo().trimmed().isEmpty())
        throw EError("Не са въведени данни за регистрационен номер за СЕСПА!");
    if (!SespaCredentialsComplete())
        throw EError("Не са въведени данни за клиентски ИН/парола за уеб-услугите!");
}

TSespaPeriod GetSespaDefaultReportPeriod()
{
    return {N18Date().addDays(-ReadSespaNumber(SespaReportPeriod)), N18Date().addDays(-1)};
}

TSespaPeriod GetSespaInitialReportPeriod()
{
    return {GetSespaSettingDate("InitialReportFromDate", QDate(2020, 2, 15).startOfDay()).date(),
            GetSespaSettingDate("InitialReportToDate", QDate(2020, 8, 15).endOfDay()).date()};
}
