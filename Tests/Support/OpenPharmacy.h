#pragma once

#include "Src/core/users/Session.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Support/Pharmacy.h"

// An open pharmacy: its settings are loaded, and the manager, who may do everything, is logged in.
class TOpenPharmacyTest : public TPharmacyTest {
protected:
    TOpenPharmacyTest() { LogIn("Мария Петрова"); }
    ~TOpenPharmacyTest() override { SetCurrentUser(-1); }

    static void LogIn(const QString& Name)
    {
        SetCurrentUser(GetQueryValue("SELECT ID FROM APP_USER WHERE NAME = :NAME", {{"NAME", Name}}).toInt());
    }

    TAppGeneralOptions General;
};
