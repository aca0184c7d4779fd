#include "Src/WS/gateway/UserSettings.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/Session.h"

TDialogControls TTvncAppUserSettings::GetDialogControls() const
{
    return {
        {"UsePersonalESignature", "Използвай персонален подпис"},
        {"TvncIPAddress", "Адрес на услугата (TVNConnect)", MaxLength(200)},
        {"TvncPort", "Порт на услугата (TVNConnect)", MaxLength(10)},
        {"ESignatureDllPath", "Път до DLL (драйвър за е-подпис)", MaxLength(260)},
        {"CertificatePin", "Пин код", Password(), MaxLength(20)},
        {"CertificateIndex", "Индекс на сертификат", MaxLength(10)},
        {"Advice", "", AsLabel()},
    };
}

void TTvncAppUserSettings::Load(int UserID)
{
    Clear();
    SetID(UserID);
    const auto Row = OpenQuery("SELECT * FROM TVNC_APP_USER_SETTINGS WHERE ID = :ID", {{"ID", UserID}});
    if (!Row->IsEmpty()) {
        FUsePersonalESignature = Row->Field("USE_PERSONAL_E_SIGN").AsBoolean();
        FTvncIPAddress = Row->Field("TVNC_IP_ADDRESS").AsString();
        FTvncPort = Row->Field("TVNC_PORT").AsInteger();
        FESignatureDllPath = Row->Field("E_SIGN_DLL_PATH").AsString();
        FCertificateIndex = Row->Field("CERTIFICATE_INDEX").AsInteger();
        FCertificatePin = TextToSecret(Row->Field("CERTIFICATE_PIN").AsString()).Reveal();
    }
    SetModified(false);
}

void TTvncAppUserSettings::Save()
{
    ChangeDatabase({}, [&] {
        ExecSQL(
            R"(UPDATE OR INSERT INTO TVNC_APP_USER_SETTINGS (ID, USE_PERSONAL_E_SIGN, TVNC_IP_ADDRESS, TVNC_PORT,
                                                             E_SIGN_DLL_PATH, CERTIFICATE_INDEX, CERTIFICATE_PIN)
               VALUES (:ID, :USE, :ADDRESS, :PORT, :DRIVER, :CERTIFICATE, :PIN))",
            {{"ID", ID()},
             {"USE", FUsePersonalESignature ? "T" : "F"},
             {"ADDRESS", FTvncIPAddress.left(200)},
             {"PORT", FTvncPort},
             {"DRIVER", FESignatureDllPath.left(260)},
             {"CERTIFICATE", FCertificateIndex},
             {"PIN", SecretToText(TSecret(FCertificatePin.left(20)))}});
    });
    SetModified(false);
}

std::unique_ptr<TTvncAppUserSettings> LoadTvncAppUserSettings()
{
    auto Settings = std::make_unique<TTvncAppUserSettings>();
    Settings->Load(GetCurrentUserID());
    return Settings;
}

bool EditTvncAppUserSettings()
{
    TTvncAppUserSettings Settings;
    return EditFreeFormObjectByID(Settings, GetCurrentUserID());
}
