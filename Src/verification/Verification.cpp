#include "Src/verification/Verification.h"

#include "Library/system/Computer.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/ProductCode.h"
#include "Src/core/Messages.h"
#include "Src/core/Services.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/verification/bulk/BulkOperation.h"
#include "Src/verification/codes/LastScan.h"
#include "Src/verification/codes/ScannerKeys.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/windows/AppOptionsBgMVODialog.h"
#include "Src/verification/windows/MethodsForm.h"
#include "Src/verification/windows/OfflineBulkOperationsForm.h"
#include "Src/verification/windows/TestForm.h"
#include "Src/WS/gateway/ServiceCheck.h"

void ConnectVerification()
{
    Services.InitVerification = InitTVNConnectEMVSOptions;
    Services.CountDeferredVerifications = CountDeferredVerifications;
    ExtractGS1ProductCode = ExtractScannedProductCode;
    ReadScannedCodes = CaptureGS1ScannerKeys;
    SettingsWindows.EMVSSettings = [](TSettingsPages& Pages) {
        if (ExecuteAppOptionsBgMVODialog(false)) // the page shows these settings, too
            for (const char* Setting : {"EMVSClientID", "EMVSClientSecret", "EMVSUseRealtimeCheck"})
                Pages.Enter(Setting, AppOptions->property(Setting));
    };
    SettingsWindows.EMVSTest = [](const TSettingsPages&) {
        if (!GeneralOptions || GetCurrentUserID() <= 0)
            throw EError("Влезте в програмата, за да изпробвате верификацията.");
        ShowBgMVOTestForm();
    };
}

void InitTVNConnectEMVSOptions()
{
    const auto Register = [] { RegisterEMVSClient(AppOptions->EMVSClientID(), GetComputerNameText()); };
    Register();
    TBulkOperation::DeferLeftBehind();
    static QMetaObject::Connection Following;
    QObject::disconnect(Following);
    Following =
        QObject::connect(AppOptions, &TAppOptions::Changed, GeneralOptions, [=] { Guarded(Register); });
}

TForm* NewEMVSMethodsForm()
{
    EnsureTVNConnectService();
    return new TEMVSMethodsForm;
}

void ShowBgMVOOfflineBulkOperationsForm()
{
    TBgMVOOfflineBulkOperationsForm().ShowModal();
}

void ShowBgMVOTestForm()
{
    TBgMVOTestForm().ShowModal();
}

bool ExecuteAppOptionsBgMVODialog(bool Restricted)
{
    return TAppOptionsBgMVODialog(Restricted).ShowModal() == mrOk;
}

int CountDeferredVerifications()
{
    return CountPendingOfflineBulkOperations();
}
