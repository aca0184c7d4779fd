#pragma once

#include "Library/freeform/FreeFormObject.h"

// Whether a user signs for the health information system with a signature of his own, where his gateway is
// then, and what opens his signing device. The record's ID is that of the user.
class TTvncAppUserSettings : public TFreeForm<TTvncAppUserSettings> {
    Q_OBJECT
    PUBLISHED(bool, UsePersonalESignature)
    PUBLISHED(int, TvncPort, 8090)
    PUBLISHED(int, CertificateIndex, 1)
    PUBLISHED(QString, TvncIPAddress, "127.0.0.1")
    PUBLISHED(QString, ESignatureDllPath)
    PUBLISHED(QString, CertificatePin) // stored like the pharmacy's other passwords
    PUBLISHED(QString, Advice,
              "Когато услугата е на друг компютър, започнете адреса ѝ с https://\n"
              "Иначе ПИН кодът и данните на пациентите минават през мрежата незащитени.")

public:
    TTvncAppUserSettings() { SetDialogFormCaption("Данни за персонален е-подпис"); }

    TDialogControls GetDialogControls() const override;
    void Load(int UserID) override; // the defaults for a user who has none
    void Save() override;
};

// The settings of the user who is logged in.
std::unique_ptr<TTvncAppUserSettings> LoadTvncAppUserSettings();
bool EditTvncAppUserSettings();
