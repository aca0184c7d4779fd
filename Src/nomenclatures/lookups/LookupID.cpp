#include "Src/nomenclatures/lookups/LookupID.h"

bool SelectIDFromLookup(int& ID, TDocumentLookup Lookup)
{
    Lookup.Current = ID;
    const TPickedRow Picked = ExecuteDocumentLookup(Lookup);
    if (Picked)
        ID = Picked[Lookup.KeyField].toInt();
    return static_cast<bool>(Picked);
}
