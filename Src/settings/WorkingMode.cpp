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
    SetVirelanINetAddress(Row->Field("VIRELAN_INET_ADDRESS").AsString());
    SetVirelanPharmacyID(
        Row->Field("VIRELAN_PHARMACY_ID").IsNull() ? -1 : Row->Field("VIRELAN_PHARMACY_ID").AsInteger());
    SetVirelanPharmacyPass(TSecret(Row->Field("VIRELAN_PHARMACY_PASS").AsString()));
    SetWSServerAddress(Row->Field("WS_SERVER_ADDRESS").AsString());
    SetWSUserName(Row->Field("WS_USER_NAME").AsString());
    SetWSPassword(TSecret(UnscrambleText(Row->Field("WS_PASSWORD").AsBytes())));
    SetModified(false);
}

// A pharmacy that leaves the chain numbers its records itself again.
void TGeneralOptionsPharmWorkingModeSettings::Save()
{
    const auto NullIf = [](bool None, const QVariant& Value) { return None ? QVariant() : Value; };
    ChangeDatabase({lkSettings}, [&] {
        const bool WasInChain =
            IsTrue(GetQueryValue("SELECT FIRST 1 USE_VIRELAN FROM PHARMACY_WORKING_MODE").toString());
        ExecSQL(R"(
            UPDATE OR INSERT INTO PHARMACY_WORKING_MODE (ID, USE_VIRELAN, VIRELAN_INET_ADDRESS,
                VIRELAN_PHARMACY_ID, VIRELAN_PHARMACY_PASS, WS_SERVER_ADDRESS, WS_USER_NAME,
                WS_PASSWORD)
            VALUES (1, :MODE, :ADDRESS, :ID, :PASS, :WS_ADDRESS, :WS_USER, :WS_PASS)
            MATCHING (ID))",
                {{"MODE", UseVirelan()},
                 {"ADDRESS", NullIf(VirelanINetAddress().isEmpty(), VirelanINetAddress())},
                 {"ID", NullIf(VirelanPharmacyID() == -1, VirelanPharmacyID())},
                 {"PASS", NullIf(VirelanPharmacyPass().IsEmpty(), VirelanPharmacyPass().Reveal())},
                 {"WS_ADDRESS", WSServerAddress()},
                 {"WS_USER", WSUserName()},
                 {"WS_PASS", NullIf(WSPassword().IsEmpty(), ScrambleText(WSPassword().Reveal()))}});
        if (WasInChain && !UseVirelan())
            for (const auto Rows = OpenQuery("SELECT * FROM SP_FIX_GEN"); !Rows->IsEof();)
                Rows->Next();
    });
    SetModified(false);
}
