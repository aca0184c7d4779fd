#include "Src/core/Failures.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/forms/Guard.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/BrokenOff.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/Locks.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"

#include <QCoreApplication>
#include <QScopedValueRollback>

#include <cstdlib>

std::function<void(int ExitCode)> EndProcess = [](int ExitCode) { std::_Exit(ExitCode); };

static QList<const TKeptOpenWork*> OpenWork;

TKeptOpenWork::TKeptOpenWork(std::function<void()> Save) : FSave(std::move(Save))
{
    OpenWork += this;
}

TKeptOpenWork::~TKeptOpenWork()
{
    OpenWork.removeOne(this);
}

void KeepOpenWork()
{
    for (const TKeptOpenWork* Work : std::as_const(OpenWork))
        try {
            Work->FSave();
        } catch (const EError& Error) { // the connection matters more now than this file
            WriteDailyLog(Error.Message());
        }
}

static bool IsAwaitingConnection = false;

// Neither Enter nor Esc nor a letter alone gives up what stands on the screen.
static bool TriesAgain()
{
    const auto Message = MessageController().CreateMessageForm(
        "Връзката към базата данни е прекъсната. Проверете мрежата и сървъра.\r\n\r\n"
        "Въведеното остава на екрана. Натиснете „Отново“, когато сървърът работи; „Отказ“ затваря програмата.",
        mtError, mbRetry | mbCancel);
    Message->FirstFocus = "Retry";
    Message->EscResult = mrRetry;
    return Message->ShowModal() == mrRetry ||
           !ConfirmWithCare("Програмата ще се затвори и въведеното, което не е записано, ще се загуби.\r\n"
                            "Сигурни ли сте, че желаете да я затворите?");
}

void AwaitConnection()
{
    const QScopedValueRollback Awaiting(IsAwaitingConnection, true);
    while (TriesAgain())
        try {
            return DM->Reconnect();
        } catch (const EError& Error) {
            WriteDailyLog(Error.Message());
        }
    EndProcess(1);
}

bool IsLostConnection(const EError& Error)
{
    const auto* OfDatabase = dynamic_cast<const EDatabaseError*>(&Error);
    return OfDatabase && OfDatabase->IsConnectionLost();
}

void Insist(const std::function<void()>& Work)
{
    bool IsBrokenOff = false;
    Guarded([&] {
        try {
            Work();
        } catch (const EBrokenOff&) { // the user has been told, and the connection is back
            IsBrokenOff = true;
        } catch (const EError& Failure) {
            IsBrokenOff = IsLostConnection(Failure);
            throw;
        }
    });
    if (!IsBrokenOff)
        return;
    // The goods of a protocol are held for a connection, and
    // this is another one: whatever holds them anew runs now.
    QCoreApplication::sendPostedEvents(DM, QEvent::MetaCall);
    Guarded(Work);
}

void InstallFailureHandler(bool VersionsDiffer)
{
    ShowFailure = [VersionsDiffer](const EError& Error) {
        if (IsAwaitingConnection) // timers go on behind the message, and fail for want of the database
            return WriteDailyLog(Error.Message());
        if (const auto* Locked = dynamic_cast<const ELocked*>(&Error); Locked && Locked->Holder)
            return OfferToDisconnect(*Locked);
        const auto* OfDatabase = dynamic_cast<const EDatabaseError*>(&Error);
        if (IsLostConnection(Error) && !dynamic_cast<const EBrokenOff*>(&Error)) {
            WriteDailyLog(OfDatabase->ServerText());
            KeepOpenWork();
            return AwaitConnection();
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
