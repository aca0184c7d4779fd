#include "Src/nomenclatures/distributor/CatalogueRefresh.h"

#include "Library/files/Deleting.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/distributor/Catalogue.h"

#include <QDir>
#include <QFileInfo>
#include <QScopeGuard>

bool DistributorChannelBusy = false;
std::function<void()> DownloadDistributorCatalogue;

namespace {

// All workstations show that the refresh runs, for as long as this lives.
struct TAnnounced {
    TAnnounced() { PostDatabaseEvent("VERMAK_START"); }
    ~TAnnounced()
    {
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

void RefreshDistributorCatalogue(const QString& PickedGoodsFile)
{
    if (DistributorChannelBusy)
        throw EError(
            "В момента каналът за връзка се използва!\r\nНоменклатурата не може да бъде актуализирана.");
    if (!LockHolder(lkChainGoods).isEmpty())
        throw EError("В момента се извършва актуализация на стоки КВАРНЕЛ Фарма от друг компютър!\r"
                     "Моля, опитайте по-късно!");
    const TLastingLock Lock(lkChainGoods);
    const TAnnounced Announced;
    // A picked file comes with the others of the program's folder, or else with those beside it.
    const QString Folder =
        PickedGoodsFile.isEmpty() ||
                QFile::exists(QDir(TAppOptions::ProgramFolder()).filePath("VERMAKASale.XML"))
            ? TAppOptions::ProgramFolder()
            : QFileInfo(PickedGoodsFile).path();
    const auto DeleteDownloaded = qScopeGuard([&] {
        if (PickedGoodsFile.isEmpty())
            for (const QString& Name : CatalogueFileNames())
                DeleteFileForced(QDir(Folder).filePath(Name));
    });
    if (PickedGoodsFile.isEmpty())
        Step("Грешка при сваляне на номенклатурата!", DownloadDistributorCatalogue);
    Step("Грешка при актуализиране на номенклатурата",
         [&] { ReplaceDistributorCatalogue(ReadCatalogueFiles(Folder, PickedGoodsFile)); });
}
