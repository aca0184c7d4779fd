#include "Src/core/Failures.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/forms/Guard.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/Locks.h"
#include "Src/core/Messages.h"
#include "Src/settings/AppOptions.h"

#include <cstdlib>

std::function<void(int ExitCode)> EndProcess = [](int ExitCode) { std::_Exit(ExitCode); };

bool IsLostConnection(const EError& Error)
{
    const auto* OfDatabase = dynamic_cast<const EDatabaseError*>(&Error);
    return OfDatabase && OfDatabase->IsConnectionLost();
}

void InstallFailureHandler(bool VersionsDiffer)
{
    ShowFailure = [VersionsDiffer](const EError& Error) {
        if (const auto* Locked = dynamic_cast<const ELocked*>(&Error); Locked && Locked->Holder)
            return OfferToDisconnect(*Locked);
        const auto* OfDatabase = dynamic_cast<const EDatabaseError*>(&Error);
        if (IsLostConnection(Error)) {
            WriteDailyLog(OfDatabase->ServerText());
            ShowError("Връзката към базата данни е прекъсната. \r\nПрограмата трябва да бъде рестартирана!");
            return EndProcess(1);
        }
        ShowError(OfDatabase && VersionsDiffer
                      ? "Възникна грешка по време на работа на програмата!\r"
                        "Вероятно е поради разлика във версията на Exe - то и базата данни!\rГрешка: " +
                            Error.Message()
                      : Error.Message());
    };
}

void ExitAfterExternalCall(int ExitCode)
{
    if (AppOptions->CloseApplicationAfterExternalCall())
        EndProcess(ExitCode);
}
