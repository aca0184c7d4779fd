#include "Src/core/database/Rivals.h"

#include "Platform/values/TypedText.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <QMetaProperty>

void RefuseLaterChange(const QString& Of, const QVariant& Stored)
{
    const bool IsShown = Stored.isValid() && Stored.typeId() != QMetaType::Int &&
                         Stored.typeId() != QMetaType::Bool && EditTypeOf(Stored.metaType()) != etUnknown;
    const QString Text = IsShown ? ValueToText(Stored, EditTypeOf(Stored.metaType()), {}) : QString();
    throw EError("Друго работно място междувременно промени " + Of +
                 (Text.isEmpty() ? ".\nЗатворете без запис и отворете отново, за да видите промяната."
                                 : ": вече е „" + Text +
                                       "“.\nВъведете същото и тук; после можете да го промените отново."));
}

void SettleProperties(QObject& Mine, const QObject& Loaded, const QObject& Stored, const QString& Of)
{
    const QMetaObject& Class = *Mine.metaObject();
    for (int At = QObject::staticMetaObject.propertyCount(); At < Class.propertyCount(); ++At) {
        const QMetaProperty Property = Class.property(At);
        const QVariant There = Property.read(&Stored), Here = Property.read(&Mine),
                       Before = Property.read(&Loaded);
        if (There == Before || There == Here)
            continue;
        if (Here != Before)
            RefuseLaterChange(Of, {});
        Property.write(&Mine, There);
    }
}

int StoreRow(const QString& Table, int ID, TParams Values, const TParams& Loaded)
{
    QStringList Columns;
    for (const auto& [Name, Value] : Values)
        Columns += Name;
    if (ID < 1) {
        ID = NextID(Table + "_ID");
        ExecSQL(QString("INSERT INTO %1 (ID, %2) VALUES (:ID, :%3)")
                    .arg(Table, Columns.join(", "), Columns.join(", :")),
                Values + TParams{{"ID", ID}});
        return ID;
    }
    if (!Loaded.isEmpty()) {
        const auto Stored = OpenQuery(
            QString("SELECT %1 FROM %2 WHERE ID = :ID").arg(Columns.join(", "), Table), {{"ID", ID}});
        for (qsizetype At = 0; At < Values.size() && !Stored->IsEmpty(); ++At)
            Settle(Values[At].second, Loaded[At].second, Stored->Field(int(At)).Value(), "записа");
    }
    for (QString& Column : Columns)
        Column += " = :" + Column;
    if (ExecSQL(QString("UPDATE %1 SET %2 WHERE ID = :ID").arg(Table, Columns.join(", ")),
                Values + TParams{{"ID", ID}}) == 0)
        throw EError("Записът междувременно е изтрит от друга работна станция и не може да бъде променен.");
    return ID;
}
