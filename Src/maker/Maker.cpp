#include "Src/maker/Maker.h"

#include "Platform/forms/Background.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/Services.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/maker/help/News.h"

#include <QCoreApplication>
#include <QTimer>

static void AskForNews(const std::function<void(int Count, bool Important, const QDateTime& Newest)>& Found)
{
    constexpr int Patience = 10000; // ms
    const auto Ask = [Address = GetWhatsNewBaseURL(), After = GetLastNewsDate()] {
        return CheckNews(Address, Patience, After);
    };
    InBackground(qApp, Ask, [Found](auto Answer) {
        if (const TNews News = Answer.Take(); News.Newest.isValid())
            Found(News.Count, News.IsImportant, News.Newest);
    });
}

void ConnectMaker()
{
    Services.CheckNews = AskForNews;
    Services.CheckForUpdates = [] {
        constexpr int UntilPatches = 5000; // ms
        auto* Owner = dynamic_cast<QObject*>(MainWindow);
        QTimer::singleShot(UntilPatches, Owner, [Owner] { CheckForPatches(Owner); });
        CheckReleasedVersion(Owner);
    };
}
