#include "Platform/forms/Action.h"
#include "Src/core/Messages.h"
#include "Src/main-window/Backdrop.h"
#include "Src/main-window/DatabaseReset.h"
#include "Src/main-window/EnvVarForm.h"
#include "Src/main-window/MainFrm.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptions.h"
#include "Src/settings/AppOptionsDialog.h"

void TMainForm::ShowLocalSettings()
{
    TAppOptionsDialog::IsImportRequested = false;
    AppOptions->Execute();
    FBackdrop->LoadPicture();
    if (TAppOptionsDialog::IsImportRequested)
        FActions->Find("acImportRodev")->Execute();
}

void TMainForm::ShowGeneralSettings()
{
    if (GeneralOptions->Execute())
        ShowPharmacy();
}

void TMainForm::EditExtendedSetting()
{
    if (!EditNamedSetting())
        return;
    GeneralOptions->Load();
    ShowPharmacy();
}

void TMainForm::ClearDatabase()
{
    TAction* More = FActions->Find("acSDBClearOptions");
    if (::ClearDatabase() && !More->IsMissing() &&
        Confirm("Искате ли да посочите допълнителни опции за нулиране на базата данни?"))
        More->Execute();
}

void TMainForm::ToggleCashBookInMenu()
{
    const bool Shown = !GeneralOptions->ShowCashBookInMenu();
    GeneralOptions->SetShowCashBookInMenu(Shown);
    GeneralOptions->Save();
    ShowPharmacy();
    ShowInfo(Shown ? "Опция \"Касова книга\" е добавена в меню \"Продажби\"."
                   : "Опция \"Касова книга\" е премахната от меню \"Продажби\".");
}

void TMainForm::TogglePriceListsInMenu()
{
    const bool Shown = !GeneralOptions->ShowSupplierPriceLists();
    GeneralOptions->SetShowSupplierPriceLists(Shown);
    GeneralOptions->Save();
    ShowPharmacy();
    ShowInfo(Shown ? "Подменю \"Ценови листи\" е добавено към меню Настройки."
                   : "Подменю \"Ценови листи\" е премахнато от меню Настройки.");
}
