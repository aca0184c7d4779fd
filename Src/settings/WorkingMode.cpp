#include "Src/settings/WorkingMode.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Scramble.h"

void TGeneralOptionsPharmWorkingModeSettings::Load()
{
    const auto Row = OpenQuery("SELECT FIRST 1 * FROM PHARMACY_WORKING_MODE ORDER BY ID");
    if (Row->IsEmpty())
        return;
    SetUseVirelan(Row->Field("USE_VIRELAN").AsBoolean());
    SetWSServerAddress(Row->Field("WS_SERVER_ADDRESS").AsString());
    SetWSUserName(Row->Field("WS_USER_NAME").AsString());
    SetWSPassword(TSecret(UnscrambleText(Row->Field("WS_PASSWORD").AsBytes())));
    SetModified(false);
}

// A pharmacy that leaves the chain numbers its records itself again.
void TGeneralOptionsPharmWorkingModeSettings::Save()
{
    ChangeDatabase({lkSettings}, [&] {
        const bool WasInChain =
            IsTrue(GetQueryValue("SELECT FIRST 1 USE_VIRELAN FROM PHARMACY_WORKING_MODE").toString());
        ExecSQL(R"(
            UPDATE OR INSERT INTO PHARMACY_WORKING_MODE (ID, USE_VIRELAN, WS_SERVER_ADDRESS, WS_USER_NAME, WS_PASSWORD)
            VALUES (1, :MODE, :WS_ADDRESS, :WS_USER, :WS_PASS)
            MATCHING (ID))",
                {{"MODE", UseVirelan()},
                 {"WS_ADDRESS", WSServerAddress()},
                 {"WS_USER", WSUserName()},
                 {"WS_PASS", WSPassword().IsEmpty() ? QVariant() : ScrambleText(WSPassword().Reveal())}});
        if (WasInChain && !UseVirelan())
            for (const auto Rows = OpenQuery("SELECT * FROM SP_FIX_GEN"); !Rows->IsEof();)
                Rows->Next();
    });
    SetModified(false);
}
