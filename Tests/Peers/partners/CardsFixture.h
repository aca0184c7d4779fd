#pragma once

#include "Src/partners/cards/ProgrammeDetails.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Peers/partners/CardProgrammeServer.h"

// A member of a TOpenPharmacyTest. It makes the pharmacy take part in both card programmes.
struct TTestProgrammes {
    TTestProgrammes()
    {
        for (const TCardProgramme Programme : CardProgrammes) {
            const auto Set = [&](const char* Setting, const QVariant& Value) {
                EXPECT_TRUE(
                    GeneralOptions->setProperty((DetailsOf(Programme).Name + Setting).toLatin1(), Value));
            };
            Set("ServerPrefixNew", (*this)[Programme].Address());
            Set("UserNameNew", "apteka");
            Set("PasswordNew", QVariant::fromValue(TSecret("parola")));
            Set("APICodeNew", QVariant::fromValue(TSecret("17")));
        }
        GeneralOptions->SetHasPfizerContractNew(true);
        GeneralOptions->SetHasMerzContractNew(true);
    }

    TCardProgrammeServer& operator[](TCardProgramme Programme)
    {
        return Programme == cpPfizer ? Pfizer : Merz;
    }

    TCardProgrammeServer Pfizer{TCardProgrammeServer::EDialect::Pfizer};
    TCardProgrammeServer Merz{TCardProgrammeServer::EDialect::Merz};
};
