#include "Platform/data/Field.h"

#include "Platform/data/DataSet.h"

const TFieldDef& TField::Def() const
{
    return FDataSet->FieldDefs()[FIndex];
}

QVariant TField::Value() const
{
    return FDataSet->Row() < 0 ? QVariant() : FDataSet->Value(FDataSet->Row(), FIndex);
}

bool TField::AsBoolean() const
{
    const QVariant Flag = Value();
    return Flag.typeId() == QMetaType::QString ? Flag.toString() == "T" : Flag.toBool();
}

void TField::Set(const QVariant& Value)
{
    FDataSet->SetValue(FIndex, Value);
}
