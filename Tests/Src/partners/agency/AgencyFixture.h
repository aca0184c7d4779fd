#pragma once

#include "Src/core/ProgramClock.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/OpenPharmacy.h"

// The sample pharmacy, which is registered with the simulated drug agency.
class TAgencyTest : public TOpenPharmacyTest {
protected:
    TAgencyTest()
    {
        SespaActorRegNo.Write(TSampleSespaUser::RegNo);
        SespaWSClientID.Write(TSampleSespaUser::ClientID);
        SespaWSClientPassword.Write(TSampleSespaUser::ClientSecret);
        SespaUsername.Write(TSampleSespaUser::Name);
        SespaPassword.Write(TSampleSespaUser::Password);
        SespaCompanyPostCode.Write("2300");
        Change("DELETE FROM SESPA_CODE");
        Change("DELETE FROM SESPA_TRANSACTION");
        Change("DELETE FROM SESPA_ZERO_DATE");
    }

    static void Link(int ArticleID, const QString& DrugCode)
    {
        Change("EXECUTE PROCEDURE SP_SPR_SESPA_REG_LINK (:ARTICLE, :CODE)",
               {{"ARTICLE", ArticleID}, {"CODE", DrugCode}});
    }

    const QDate Today = N18Date();
    const TSespaPeriod LastDays{Today.addDays(-7), Today}, HalfYear{Today.addDays(-200), Today};
    TTestGateway Gateway;
};
