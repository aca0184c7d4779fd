#include "Library/messages/WaitForm.h"
#include "Platform/forms/Background.h"
#include "Src/core/DailyLog.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/IdleQuestions.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/maker/Maker.h"
#include "Src/maker/versions/Installer.h"
#include "Src/maker/versions/NewVersionForm.h"

namespace {

void OfferRelease(const TTVN2ReleaseVersionInfo& Release)
{
    if (!AppOptions->IsLocalDatabaseHost())
        ShowInfo("Съществува нова версия! За да я свалите, моля, кликнете на "
                 "\"Помощ --> Проверка за нова версия\"!\r\n"
                 "За да се свали и приложи автоматично, стартирайте програмата на сървърния компютър.");
    else if (ConfirmWithCare("Съществува нова версия на програмата! Желаете ли да бъде свалена и приложена?",
                             mtConfirmation)) // the question comes by itself, perhaps under a scan
        DownloadAndStartUpdate(Release);
}

TTVN2ReleaseVersionInfo AskForRelease()
{
    TDVExecWaitForm Wait("Проверка за нова версия...");
    Wait.Show();
    return FetchRelease(GetReleaseInfoAddress());
}

} // namespace

// Keeps a failure to itself: the user hasn't asked for this check, and doesn't wait for it.
void CheckReleasedVersion(QObject* Owner)
{
    if (!AppOptions->CheckAutomaticallyForANewReleasedVersion())
        return;
    const auto Ask = [Address = GetReleaseInfoAddress()] { return FetchRelease(Address); };
    InBackground(Owner, Ask, [Owner](auto Answer) {
        try {
            if (const auto Release = Answer.Take(); Release.IsNewer())
                AskWhenIdle(Owner, [Release] { OfferRelease(Release); });
        } catch (const EError&) {
        }
    });
}

void CheckNewVersion()
{
    std::optional<TTVN2ReleaseVersionInfo> Release;
    try {
        Release = AskForRelease();
    } catch (const EError& Error) {
        WriteDailyLog("Проверка за нова версия: " + Error.Message());
        ShowError("Грешка при проверка за нова версия!\r\nВероятно имате проблем с Интернет връзката.");
        return;
    }
    TNewVersionAvaialableForm(*Release).ShowModal();
}
