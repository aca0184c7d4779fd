#include "Src/core/Inventorisation.h"

#include "Src/core/database/DatabaseRoutines.h"

TInventorisation Inventorisation;

bool TInventorisation::IsActive(bool Refresh)
{
    if (Refresh)
        FActive = QueryHasRows("SELECT FIRST 1 ID FROM ARTICLE WHERE IS_INVENTORISED = 'T'");
    return FActive;
}

bool TInventorisation::IsImmediateActive(bool Refresh)
{
    if (Refresh)
        FImmediate = QueryHasRows("SELECT FIRST 1 ID FROM INV_COR WHERE DOCUMENT_TYPE_ID IN (12, 13, 14)");
    return FImmediate;
}

void TInventorisation::HandleDatabaseEvent(const QString& Name)
{
    if (Name == "INV_START" || Name == "INV_END")
        FActive = Name == "INV_START";
    else if (Name == "IMED_INV_START" || Name == "IMED_INV_END")
        FImmediate = Name == "IMED_INV_START";
}
