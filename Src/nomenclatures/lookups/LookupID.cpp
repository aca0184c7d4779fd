#include "Src/nomenclatures/lookups/LookupID.h"

TPickedRow SelectRowFromLookup(int& ID, TDocumentLookup Lookup)
{
    Lookup.Current = ID;
    const TPickedRow Picked = ExecuteDocumentLookup(Lookup);
    if (Picked)
        ID = Picked[Lookup.KeyField].toInt();
    return Picked;
}

bool SelectIDFromLookup(int& ID, TDocumentLookup Lookup)
{
    return static_cast<bool>(SelectRowFromLookup(ID, std::move(Lookup)));
}
