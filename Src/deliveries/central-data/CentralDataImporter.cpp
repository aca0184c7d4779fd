#include "Src/deliveries/central-data/CentralDataImporter.h"

#include "Library/messages/WaitForm.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/files/Archives.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/deliveries/central-data/AutoDelImpDataConfirmForm.h"
#include "Src/deliveries/central-data/PackageRecords.h"
#include "Src/deliveries/supplier-files/AutomaticDelivery.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

constexpr qint64 MostUnpacked = 512 << 20; // bytes; a large pharmacy's data takes a tenth

// A folder that nobody else can read. Those who help the pharmacies know it by this name.
QString WorkFolder()
{
    return QDir::temp().filePath("id_" + N18Now().toString("yyyyMMddhhmmss") + "-XXXXXX");
}

QFileInfoList PlainFiles(const QString& Folder, const QString& Mask)
{
    return QDir(Folder).entryInfoList({Mask}, QDir::Files | QDir::NoSymLinks, QDir::Name);
}

void Unpack(const QString& PackageFile, const QString& Folder)
{
    if (!ExtractArchive(PackageFile, Folder, {}, TArchiveFolders::Kept, MostUnpacked))
        throw EError(
            Format("Пакетът %s не може да бъде разархивиран. Файлът е повреден или е твърде голям.\r\n"
                   "Поискайте го отново.",
                   {QDir::toNativeSeparators(PackageFile)}));
}

// Reads all files before the first row is written.
std::vector<TPackageFile> CheckedRecords(int ImportDataID, const QString& Folder)
{
    std::vector<TPackageFile> Files;
    for (const TPackageRecords& Kind : PackageRecords(ImportDataID))
        for (int No = 0; const QFileInfo& File : PlainFiles(Folder, Kind.Mask)) {
            Files.push_back({Kind, std::make_unique<TTaggedLines>(File.filePath()), ++No});
            CheckRows(*Files.back().Rows, Kind.File).Refuse();
        }
    return Files;
}

void StoreGoods(int ImportDataID, const QFileInfoList& Files, TDVExecWaitForm& Wait)
{
    for (int No = 0; const QFileInfo& File : Files) {
        Wait.SetMessage(Format("Импортиране на файл %s (%d от %d)", {File.fileName(), ++No, Files.size()}));
        ExecSQL(R"(INSERT INTO IMPORT_DATA_ITEM (ID, IMPORT_DATA_ID, FILE_NAME, FILE_DATA, IS_IMPORTED)
                   VALUES (NEXT VALUE FOR IMPORT_DATA_ITEM_ID, :IMPORT, :NAME, :DATA, 'F'))",
                {{"IMPORT", ImportDataID}, {"NAME", File.fileName()}, {"DATA", ReadFile(File.filePath())}});
    }
}

int StorePackage(const QString& PackageFile, const QString& Folder, TDVExecWaitForm& Wait)
{
    const int ID = NextID("IMPORT_DATA_ID");
    const std::vector<TPackageFile> Records = CheckedRecords(ID, Folder);
    const QFileInfoList Goods = PlainFiles(Folder, "artqnt*.aqf") + PlainFiles(Folder, "artdrqnt*.aqf");
    if (Records.empty() && Goods.isEmpty())
        throw EError("В пакета няма данни от аптека. Изберете друг файл.");
    ChangeDatabase({}, [&] {
        ExecSQL("INSERT INTO IMPORT_DATA (ID, FILE_NAME, IMPORT_DATE) VALUES (:ID, :NAME, :NOW)",
                {{"ID", ID}, {"NAME", QFileInfo(PackageFile).fileName()}, {"NOW", N18Now()}});
        for (const TPackageFile& File : Records)
            TakeRows(*File.Rows, File.Kind.File, [&](qint64 Done, qint64 Total) {
                Wait.SetMessage(Format(File.Kind.Progress, {File.No, Done, Total}));
                Wait.SetProgress(Done, Total);
            }).Refuse();
        StoreGoods(ID, Goods, Wait);
    });
    return ID;
}

// Keeps the folder with the reason of the failure, for whoever looks into it.
void KeepWithReason(QTemporaryDir& Folder, const EError& Failure)
{
    Folder.setAutoRemove(false);
    WriteFile(Folder.filePath("error.log"), [&](QIODevice& File) {
        WriteAll(File, ToWin1251(N18Date().toString("dd.MM.yyyy") + "\r\n" + Failure.Message() + "\r\n"));
    });
}

} // namespace

int ImportPackage(const QString& PackageFile)
{
    TDVExecWaitForm Wait("Импортиране на данни...");
    Wait.SetShowProgress(true);
    Wait.Show();
    QTemporaryDir Folder(WorkFolder());
    try {
        Unpack(PackageFile, Folder.path());
        return StorePackage(PackageFile, Folder.path(), Wait);
    } catch (const EError& Failure) {
        KeepWithReason(Folder, Failure);
        throw;
    }
}

bool ImportDeliveryItem(int ImportDataItemID)
{
    const int SupplierID = GetCentralImportSupplierId();
    if (SupplierID < 0)
        return false;
    const QVariantList Stored =
        GetQueryValue("SELECT FILE_NAME, FILE_DATA FROM IMPORT_DATA_ITEM WHERE ID = :ID",
                      {{"ID", ImportDataItemID}})
            .toList();
    if (Stored.isEmpty())
        throw EError("Данните за импорта вече са изтрити.");
    const TCentralFile File = DescribeCentralFile(QFileInfo(Stored[0].toString()).fileName());
    if (!File.Kind || File.InvoiceNo.isEmpty())
        throw EError(Format("Името на файла %s не казва вида и номера на доставката.", {File.Name}));
    const QTemporaryDir Folder(WorkFolder());
    const QString Path = Folder.filePath(File.Name);
    WriteFile(Path, [&](QIODevice& Device) { WriteAll(Device, Stored[1].toByteArray()); });

    GeneralOptions->Load();
    TCentralDelivery Delivery(ImportDataItemID, File, Path, SupplierID);
    if (!ReceiveDelivery(Delivery, [&] { return TAutoDelImpDataConfirmForm(Delivery).ShowModal() == mrOk; }))
        return false;
    ShowInfo("Импортирането на данните завърши успешно!");
    return true;
}

void DeleteImportData(int ImportDataID)
{
    ChangeDatabase({}, [&] { ExecSQL("DELETE FROM IMPORT_DATA WHERE ID = :ID", {{"ID", ImportDataID}}); });
}
