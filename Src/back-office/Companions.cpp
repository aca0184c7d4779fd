#include "Src/back-office/BackOffice.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/files/Companion.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"

#include <QFile>

static const TCompanion AdministrationServer("Brandel");

void StartChainOrderClient()
{
    const TCompanion Client("OrvelOrder");
    if (!QFile::exists(TAppOptions::ProgramFolder() + "/Ov.0") && !Client.IsRunning())
        Client.Start({"-s"});
}

void StartAdministrationServer()
{
    if (!AdministrationServer.Start({"-s"}))
        throw EError("Файлът Brandel.exe не може да бъде намерен!");
    ShowInfo("Административният модул е стартиран!");
}

void StopAdministrationServer()
{
    AdministrationServer.Stop();
    ShowInfo("Административният модул е затворен!");
}

void StartStockPriceChanger()
{
    TCompanion("Mardex").StartOnce("промяна на цени на наличности");
}

void StartUpdateFilesComparer()
{
    const QDate Newest =
        GetQueryValue("SELECT MAX(UPDATE_DATE) FROM NZOK_UPDATE_FIX WHERE FIX_INDEX = 0").toDate();
    TCompanion("Velmar").StartOnce(
        "сравняване на НЗОК актуализационни файлове",
        {"-E", QString::number(GetCurrentUserID()), GetChainHttpFolderURL(), Newest.toString("dd.MM.yyyy")},
        "не може да бъде намерен!");
}

void StartMicroinvestExport()
{
    TCompanion("ExportMicroinvest").StartOnce("експорт към Микроинвест");
}

void StartBusinessNavigatorExport()
{
    TCompanion("ExportBusinessNavigator").StartOnce("експорт към Бизнес навигатор");
}

void StartWorkFlowExport()
{
    TCompanion("ExportToWorkFlow").StartOnce("експорт към Work Flow");
}

void StartAJURExport()
{
    TCompanion("ExportAJUR").StartOnce("експорт към AJUR");
}
