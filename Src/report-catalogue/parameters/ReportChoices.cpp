#include "Src/report-catalogue/parameters/ReportChoices.h"

#include "Src/core/database/DatabaseRoutines.h"

TKeyItems AllOr(const QString& Sql, int AllKey)
{
    TKeyItems Items = FillKeyedListsFromQuery(Sql, "ID", "NAME");
    Items.insert(Items.begin(), {"Всички", AllKey});
    return Items;
}

QString JoinIDs(const QList<int>& IDs)
{
    QStringList Texts;
    for (int ID : IDs)
        Texts += QString::number(ID);
    return Texts.join(',');
}

QList<int> SplitIDs(const QString& Text)
{
    QList<int> IDs;
    for (const QString& Item : Text.split(',')) {
        bool IsNumber = false;
        if (const int ID = Item.toInt(&IsNumber); IsNumber)
            IDs += ID;
    }
    return IDs;
}

QString Only(const QString& Column, const QList<int>& IDs)
{
    return IDs.isEmpty() ? QString() : " AND " + Column + " IN (" + JoinIDs(IDs) + ')';
}

QString Only(const QString& Column, int ID)
{
    const bool IsAll = ID == TReportChoices::All || ID == TReportChoices::AllGroups;
    return IsAll ? QString() : Only(Column, QList{ID});
}
