#include "Src/nomenclatures/groups/MeasureName.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

const TRecordTable& TMeasureName::Table() const
{
    static const TRecordTable Result{"MEASURE_NAME", {"ID", "NAME", "SHORT_NAME"}};
    return Result;
}

QString TMeasureName::Validate()
{
    if (NAME().trimmed().isEmpty())
        return Refuse("NAME", "Въведете наименование на мярката.");
    if (SHORT_NAME().trimmed().isEmpty())
        return Refuse("SHORT_NAME", "Въведете съкращение на мярката.");
    return {};
}

bool TMeasureName::NameExists() const
{
    return QueryHasRows(R"(
        SELECT ID
        FROM MEASURE_NAME
        WHERE ID <> :ID AND (UPPER(NAME) = UPPER(:NAME) OR UPPER(SHORT_NAME) = UPPER(:NAME)
            OR UPPER(NAME) = UPPER(:SHORT_NAME) OR UPPER(SHORT_NAME) = UPPER(:SHORT_NAME)))",
                        {{"ID", ID()}, {"NAME", NAME()}, {"SHORT_NAME", SHORT_NAME()}});
}

void TMeasureName::Remove()
{
    if (ID() == 1) // this is the pack, with which every article begins
        throw EError("Тази мярка е служебна и не може да бъде изтрита.");
    if (QueryHasRows("SELECT FIRST 1 ID FROM MEASURE WHERE MEASURE_NAME_ID = :ID", {{"ID", ID()}}))
        throw EError("Има стоки с тази мярка. Сменете мярката им, преди да я изтриете.");
    TNomenklatureObject::Remove();
}

TCentralRecord TMeasureName::CentralRecord() const
{
    return {
        5, "мярка",
        QString("Вече е създадена заявка за добавяне на мярката \"%1\", но не е обработена все още!\rАко я "
                "добавите "
                "отново ще се получи дублиране на мярката в централната номенклатура!")
            .arg(NAME()),
        QString(
            "Вече съществува мярка с наименование \"%1\" в базата данни!\rАко я добавите отново ще се получи "
            "дублиране на мярката в централната номенклатура!")
            .arg(NAME())};
}

bool TMeasureName::AreNamePropertiesIdentical(const TNomenklatureObject& Other) const
{
    return TNomenklatureObject::AreNamePropertiesIdentical(Other) ||
           IsSameName(SHORT_NAME(), static_cast<const TMeasureName&>(Other).SHORT_NAME());
}
