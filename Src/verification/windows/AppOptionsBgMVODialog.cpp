#include "Src/verification/windows/AppOptionsBgMVODialog.h"

#include "Src/core/files/Downloads.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/GatewayOptions.h"

TAppOptionsBgMVODialog::TAppOptionsBgMVODialog(bool Restricted) : TForm("Локални настройки за верификация")
{
    edClientID->setText(AppOptions->EMVSClientID());
    edClientID->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 38);
    edClientSecret->SetValue(QVariant::fromValue(AppOptions->EMVSClientSecret()));
    cbEMVSUseRealtimeCheck->setChecked(AppOptions->EMVSUseRealtimeCheck());
    QWidget* Identity = Panel({{"Client ID :", edClientID}, {"Client Secret :", edClientSecret}});
    Identity->setEnabled(!Restricted);
    Lay({{Identity}, {cbEMVSUseRealtimeCheck}, {lblInTheClear}, {acOk, acCancel}});
    if (!Restricted && GeneralOptions && IsReachedInTheClear(GatewayAddress()))
        lblInTheClear->Show("Паролата пътува до шлюза по мрежата без защита. Ако той приема защитена връзка, "
                            "въведете компютъра му с \"https://\" отпред.",
                            TPackMessage::Warning);
}

void TAppOptionsBgMVODialog::acOkExecute()
{
    if (edClientID->isEnabled()) {
        AppOptions->SetEMVSClientID(edClientID->text().trimmed());
        AppOptions->SetEMVSClientSecret(edClientSecret->Value().value<TSecret>());
    }
    AppOptions->SetEMVSUseRealtimeCheck(cbEMVSUseRealtimeCheck->isChecked());
    AppOptions->SaveWithBackup();
    AppOptions->TakeEffect();
    CloseWith(mrOk);
}
