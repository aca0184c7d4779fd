#include "Src/nomenclatures/groups/Shelf.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

const TRecordTable& TShelf::Table() const
{
    static const TRecordTable Result{"SHELF", {"ID", "NAME", "DESCRIPTION"}};
    return Result;
}

QString TShelf::Validate()
{
    if (NAME().trimmed().isEmpty())
        return Refuse("NAME", "Въведете наименование на рафта.");
    if (NameExists())
        return Refuse("NAME", "Вече има рафт с това наименование.");
    return {};
}

void TShelf::Remove()
{
    if (ID() == 1)
        throw EError("Общият рафт не може да бъде изтрит: на него стоят стоките без свой рафт.");
    for (const char* Column :
         {"ARTICLE SET SHELF_ID", "ARTICLE_NZOK SET NZOK_SHELF_ID", "DELIVERY_ITEM SET SHELF_ID"})
        ExecSQL(QString("UPDATE %1 = 1 WHERE %2 = :ID").arg(Column, QString(Column).section(' ', -1)),
                {{"ID", ID()}});
    TNomenklatureObject::Remove();
}
