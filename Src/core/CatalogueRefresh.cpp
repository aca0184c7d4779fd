#include "Src/core/CatalogueRefresh.h"

#include "Library/files/Deleting.h"
#include "Library/messages/WaitForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"

#include <QCoreApplication>

bool DistributorChannelBusy = false;
std::function<void()> DownloadDistributorCatalogue;
std::function<void(const TCatalogueProgress& Progress)> ImportDistributorCatalogue;

namespace {

// All workstations show that the refresh runs, for as long as this lives.
struct TAnnounced {
    TAnnounced() { PostDatabaseEvent("VERMAK_START"); }
    ~TAnnounced()
    {
        for (const char* File :
             {"VERMAKCust.XML", "VERMAKASale.XML", "ArticleTargetAction.XML", "OrvelProducer.XML",
              "TargetAction.XML", "TargetActionItem.XML", "TargetActionRabat.XML"})
            DeleteFileForced(QCoreApplication::applicationDirPath() + '/' + File);
        try {
            PostDatabaseEvent("VERMAK_END");
        } catch (const EError&) { // without a connection nobody can hear it
        }
    }
};

// Says at which step it went wrong.
void Step(const QString& Failure, const std::function<void()>& Work)
{
    try {
        Work();
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw EError(Failure + "\r\n" + Error.Message());
    }
}

} // namespace

void RefreshDistributorCatalogue()
{
    if (DistributorChannelBusy)
        throw EError(
            "В момента каналът за връзка се използва!\r\nНоменклатурата не може да бъде актуализирана.");
    if (!LockHolder(lkChainGoods).isEmpty())
        throw EError("В момента се извършва актуализация на стоки КВАРНЕЛ Фарма от друг компютър!\r"
                     "Моля, опитайте по-късно!");
    const TLastingLock Lock(lkChainGoods);
    const TAnnounced Announced;
    TDVExecWaitForm Wait;
    Wait.Show();
    Step("Грешка при сваляне на номенклатурата!", DownloadDistributorCatalogue);
    ChangeDatabase({}, [&] {
        SetChainFeedLastUpdateStartDate(N18Now());
        Step("Грешка при актуализиране на номенклатурата", [&] {
            ImportDistributorCatalogue([&](const QString& Text, int Total, int Done) {
                const int Percent = Total > 0 ? static_cast<int>(100LL * Done / Total) : 0;
                Wait.SetMessage(QString("%1 %2 %").arg(Text).arg(Percent));
            });
        });
    });
}
