#include "Src/fiscal/communicator/DeviceClock.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ExactClock.h"
#include "Src/core/ProgramClock.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/windows/N18Messages.h"

namespace {

constexpr int ToleratedSeconds = 60;
constexpr int UnaskedHours = 2;
constexpr int UnaskedSeconds = UnaskedHours * 3600;

const QString ReadingStep = "Прочитане на дата и час";
const QString ClockNotSetText = "Часовникът на фиск. устройство не е установен!";

TFiscalResult Refused(TFiscalResult Result, const QString& Why)
{
    Result.Done = false;
    Result.ErrorText = Why;
    return Result;
}

bool TellsClockNotSet(const TFiscalResult& Result)
{
    return Result.Answered && IsClockNotSet(FDComSettings().DeviceType, Result.Status);
}

TFiscalResult ReadClock(QDateTime& Time)
{
    QString Text;
    const TFiscalResult Result = CurrentFiscalPrinter().ReadDateTime(Text);
    if (TellsClockNotSet(Result))
        return Refused(Result, ClockNotSetText);
    if (!Result)
        return Result;
    Time = CurrentFiscalPrinter().ParseDateTime(Text);
    if (Time.isValid())
        return Result;
    // Daisy devices write their date in two ways; the text shows which one to choose in the settings.
    return Refused(Result, "Некоректен формат на данните от фискалното устройство!" +
                               (FDComSettings().DeviceType == dtDaisy ? "\r\n" + Text + "\r\n" : QString()));
}

bool IsCloseEnough(const QDateTime& Device, const QDateTime& Now)
{
    const auto Told = [](const QDateTime& Time) {
        return Time.toSecsSinceEpoch() - (FDComSettings().DeviceType == dtTremol ? Time.time().second() : 0);
    };
    return Device.isValid() && Device <= Now && Told(Now) - Told(Device) <= ToleratedSeconds;
}

bool IsNear(const QDateTime& Time, const QDateTime& Other, int Seconds = UnaskedSeconds)
{
    return Time.isValid() && qAbs(Time.secsTo(Other)) <= Seconds;
}

// Refuses to set the device when it agrees with the server against this computer, unless this one's clock has
// just been corrected.
void RefuseWrongComputer(const QDateTime& Device, const QDateTime& Now)
{
    constexpr int FewMinutes = 300;
    if (IsNear(Device, Now, FewMinutes) || std::abs(ClockCorrection()) > FewMinutes * 1000)
        return;
    const QDateTime Server = GetQueryValue("SELECT CURRENT_TIMESTAMP FROM RDB$DATABASE").toDateTime();
    const auto IsAlone = [&](int Seconds) {
        return !IsNear(Now, Server, Seconds) && IsNear(Device, Server, Seconds);
    };
    if (!IsAlone(FewMinutes) && !IsAlone(UnaskedSeconds))
        return;
    const QString Shown = "dd.MM.yyyy hh:mm";
    throw EError(QString("Часовникът на този компютър е грешен: показва %1, а на сървъра и на фискалното "
                         "устройство е %2.\r\nСверете го и опитайте отново.")
                     .arg(Now.toString(Shown), Device.toString(Shown)));
}

bool ConfirmFDDateTimeSync(const QDateTime& Device, const QDateTime& Now)
{
    RefuseWrongComputer(Device, Now);
    if (IsNear(Device, Now))
        return true;
    const QString Shown = "dd.MM.yyyy hh:mm:ss";
    return AskN18Warning(
               QString(
                   "Установена е десинхронизация на датата и часа на фискалното устройство спрямо тези на "
                   "компютъра, като разликата между тях е по-голяма от %1 часа. \r\n"
                   "Дата и час на ФУ: %2\r\nДата и час на PC: %3\r\n\r\n"
                   "ВНИМАНИЕ: Указването на бъдеща дата блокира автоматично фиск. устройство за издаване \r\n"
                   "на по-ранни документи и ще е необходима намесата на сервизен техник на ФУ. \r\n"
                   "Сигурни ли сте, че желаете да бъде извършено синхронизиране?")
                   .arg(UnaskedHours)
                   .arg(Device.isValid() ? Device.toString(Shown) : "не са установени",
                        Now.toString(Shown))) &&
           AskN18Warning("Процесът е необратим!\r\nСигурни ли сте, че желаете да продължите?");
}

} // namespace

QDateTime GetFDDateTime()
{
    QDateTime Time;
    RequireDone(ReadClock(Time));
    return Time;
}

void SyncFDDateTime()
{
    QDateTime Device;
    const TFiscalResult Read = ReadClock(Device);
    if (!TellsClockNotSet(Read))
        RequireDone(Read, ReadingStep);
    if (IsCloseEnough(Device, N18Now()))
        return;
    if (!ConfirmFDDateTimeSync(Device, N18Now()))
        RequireDone(Refused(Read, "Синхронизирането на дата и час е отказано!"), ReadingStep);
    const TFiscalResult Set = CurrentFiscalPrinter().SetDateTime(N18Now()); // the answers took their time
    RequireDone(Set && TellsClockNotSet(Set) ? Refused(Set, ClockNotSetText) : Set, "Указване на дата и час");
}
