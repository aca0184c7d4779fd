#include "Src/core/database/ListedItems.h"

QStringList ListItems(const QStringList& Items)
{
    constexpr int Longest = 32000;
    QStringList Lists;
    for (const QString& Item : Items) {
        if (Lists.isEmpty() || Lists.last().size() + Item.size() >= Longest)
            Lists += Item;
        else
            Lists.last() += '\n' + Item;
    }
    return Lists;
}

QStringList ListItems(const QList<int>& Numbers)
{
    QStringList Items;
    for (const int Number : Numbers)
        Items += QString::number(Number);
    return ListItems(Items);
}

QString NumberFrom(const QString& Column)
{
    return "CAST(IIF(" + Column + " SIMILAR TO '[0-9]{1,9}', " + Column + ", NULL) AS INTEGER)";
}
