#include "Library/freeform/FreeFormObject.h"

#include "Library/freeform/FreeFormDialog.h"
#include "Platform/forms/Guard.h"

#include <QMetaProperty>

namespace {

[[noreturn]] void Missing(const TFreeFormObject& Object, const char* Operation)
{
    throw EAssertion(QString("%1 has no operation %2").arg(Object.metaObject()->className(), Operation));
}

} // namespace

bool TFreeFormObject::Execute(QWidget* Owner, bool ReadOnly)
{
    return TFreeFormDialog(*this, Owner, ReadOnly).ShowModal() == mrOk;
}

bool TFreeFormObject::ExecuteAndSave(QWidget* Owner)
{
    while (Execute(Owner))
        if (Guarded([this] { Save(); }))
            return true;
    return false;
}

void TFreeFormObject::CopyFrom(const TFreeFormObject& Other)
{
    const QMetaObject& Class = *metaObject();
    Check(&Class == Other.metaObject(), "Only objects of one class can be copied");
    for (int At = QObject::staticMetaObject.propertyCount(); At < Class.propertyCount(); ++At)
        if (const QMetaProperty Property = Class.property(At); Property.isWritable())
            Property.write(this, Property.read(&Other));
    SetModified(Other.IsModified());
}

void TFreeFormObject::Load(int)
{
    Missing(*this, "Load");
}
void TFreeFormObject::Save()
{
    Missing(*this, "Save");
}
bool TFreeFormObject::CanDelete(int)
{
    Missing(*this, "CanDelete");
}
void TFreeFormObject::Delete(int)
{
    Missing(*this, "Delete");
}

bool EditFreeFormObjectByID(TFreeFormObject& Object, int ID, QWidget* Owner)
{
    Object.Load(ID);
    return Object.ExecuteAndSave(Owner);
}
