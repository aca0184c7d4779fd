#include "Src/shared-ui/lists/QueryPickList.h"

#include "Src/core/database/DatabaseRoutines.h"

TColumnWord QueryPickList(const QString& Sql)
{
    TPickList Names;
    for (const TKeyItem& Name : FillKeyedListsFromQuery(Sql, "ID", "NAME"))
        Names.emplace_back(Name.Key, Name.Text);
    return PickList(Names);
}
