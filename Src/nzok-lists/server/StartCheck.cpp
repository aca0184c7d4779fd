// Whether lists are due is asked as soon as the program has started.

#include "Platform/forms/Background.h"
#include "Platform/forms/Form.h"
#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-lists/server/ListDownloads.h"
#include "Src/nzok-lists/server/UpdateServer.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptions.h"

#include <QApplication>
#include <QTemporaryDir>
#include <QTimer>

namespace {

bool IsAnyWindowOpen()
{
    return std::ranges::any_of(QApplication::allWidgets(), [](const QWidget* Widget) {
        return Widget->isVisible() && qobject_cast<const TForm*>(Widget);
    });
}

void OfferUpdates()
{
    const QString Message = "Съществуват неприложени актуализационни файлове по НЗОК!";
    if (IsVirelanMode())
        ShowInfo(Message); // the centre applies them
    else if (Confirm(Message + "\rЖелаете ли да ги приложите?"))
        ExecuteNZOKFilesUpdater();
}

// Nobody is asked while he works in a window, and only once for two logins.
void OfferUpdatesWhenIdle()
{
    static QTimer* Waiting = nullptr;
    if (Waiting)
        return;
    Waiting = new QTimer(qApp);
    QObject::connect(Waiting, &QTimer::timeout, qApp, [] {
        if (IsAnyWindowOpen())
            return;
        std::exchange(Waiting, nullptr)->deleteLater();
        Guarded(OfferUpdates);
    });
    constexpr int Pause = 2000; // ms
    Waiting->start(Pause);
}

} // namespace

void CheckFundUpdates()
{
    if (!AppOptions->EnableAutoNZOKUnAppliedActualizationsChecker())
        return;
    const auto Ask = [Address = FundFileAddress(UpdatesPack)] {
        const QTemporaryDir Folder;
        return ReadOfferedUpdates(FetchFundFileFrom(Address, Folder.path()));
    };
    InBackground(qApp, Ask, [](auto Offered) {
        try {
            if (!DueUpdates(Offered.Take()).empty())
                OfferUpdatesWhenIdle();
        } catch (const EError&) { // it is asked again at the next start, or by the user
        }
    });
}
