#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/files/Companion.h"
#include "Src/core/files/ProgramFiles.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>
#include <QFile>

namespace {

const TCompanion WarehouseClient("Tervik");
const QString ErrorMark = "#ERROR#";

// The names of files that the client has written down. Without
// any, those that lay there before, if the user wants them.
QStringList FilesToOffer(const QString& Result, const QString& Folder)
{
    QString Text = FromWin1251(ReadFile(Result));
    QStringList Names = Text.split(QRegularExpression("[\r\n]+"), Qt::SkipEmptyParts);
    if (Names.value(0).compare(ErrorMark, Qt::CaseInsensitive) == 0)
        throw EError("ГРЕШКА: \r\n" + Text.remove(ErrorMark, Qt::CaseInsensitive));
    if (!Names.isEmpty())
        return Names;
    Names = ListDeliveryFiles(Folder);
    if (Names.isEmpty())
        ShowInfo("Не са намерени файлове за автоматично завеждане. \r\n\r\n"
                 "Ако сте изпратили заявка за доставка, то може би\r\nтя все още не е обработена.\r\n"
                 "Моля изчакайте известно време и опитайте отново.");
    else if (
        !Confirm(
            "Не са намерени текущо-обработени заявки на сървъра, \r\n"
            "но на Вашия компютър има вече получени и незаведени фактури.\r\nЖелаете ли да ги заведете?"))
        Names.clear();
    return Names;
}

} // namespace

bool HasOwnWarehouse()
{
    return !WarehouseClient.Path().isEmpty();
}

void StartWarehouseOrder()
{
    WarehouseClient.Start();
}

void ShowWarehouseOrderStatus()
{
    WarehouseClient.Start({"/s"});
}

void CheckWarehouseDeliveries()
{
    const QDir Program(TAppOptions::ProgramFolder());
    const QString Result = Program.filePath("AutoDelCheckResult.txt");
    QFile::remove(Result); // removes the result of the last time
    if (WarehouseClient.Run({"/a", QDir::toNativeSeparators(Result)}) != 0 || !QFile::exists(Result))
        return;
    const TWarehouseClientSettings Settings = ReadWarehouseClientSettings(WarehouseClient.Path());
    const QString Folder = Program.filePath(Settings.AutoDeliveryFolder) + '/';
    const QStringList Names = FilesToOffer(Result, Folder);
    if (Names.isEmpty())
        return;
    if (Settings.SupplierID <= 0)
        throw EError("Не е намерен код на доставчика!\r\nМоля, коригирайте настройката в модула за заявки!");
    if (OfferDeliveryFiles)
        OfferDeliveryFiles(Settings.SupplierID, Names, Folder);
    else
        ShowInfo("В папка " + Folder + " чакат за автоматично завеждане:\r\n" + Names.join("\r\n"));
}
