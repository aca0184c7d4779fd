#include "Library/Controls/ObjectBinding.h"

#include "Library/Controls/StoredTexts.h"
#include "Platform/values/TypedText.h"

#include <QLabel>
#include <QTabWidget>

namespace {

QString Failure(const QString& Control, const QString& What)
{
    return QString("Control: %1 [%2]").arg(Control, What);
}

} // namespace

QMetaProperty PropertyForControl(const QObject& Object, const QString& Property, const QString& Control)
{
    const QMetaObject* Class = Object.metaObject();
    const int Index = Class->indexOfProperty(Property.toLatin1());
    if (Index < 0)
        throw EConvertError(Failure(
            Control,
            QString("Class %1 does not define a property named: %2!").arg(Class->className(), Property)));
    return Class->property(Index);
}

void WriteFromControl(QObject* Object, const QMetaProperty& Property, QVariant Value, const QString& Control)
{
    if (Value.isNull() && Property.typeId() != QMetaType::QVariant)
        Value = QVariant(Property.metaType());
    if (!Property.write(Object, Value))
        throw EConvertError(
            Failure(Control, QString("Incorrect value for property %1").arg(Property.name())));
}

void TObjectBinding::Bind(QObject* Object, const QString& Property)
{
    if (Object && !Property.isEmpty())
        FMeta = PropertyForControl(*Object, Property, FControl.objectName());
    FObject = Object;
    FProperty = Property;
}

bool TObjectBinding::IsWhole() const
{
    return EditType() == etInteger || EditType() == etLargeInt;
}

int TObjectBinding::TextLength() const
{
    const auto* Record = dynamic_cast<const IStoredTexts*>(FObject.data());
    return Record && TypeId() == QMetaType::QString ? Record->TextLength(FProperty) : 0;
}

QVariant TObjectBinding::Read() const
{
    return IsBound() ? FMeta.read(FObject) : QVariant();
}

void TObjectBinding::Write(const QVariant& Value)
{
    if (IsReadOnly())
        throw EError(
            Failure(FControl.objectName(), "Can't set property. DataProperty is a readonly property!"));
    WriteFromControl(FObject, FMeta, Value, FControl.objectName());
    RefreshBoundControls(*FControl.window());
}

void IObjectControl::SetDataObject(QObject* Object)
{
    Rebind(Object, FBinding.DataProperty());
}

void IObjectControl::SetDataProperty(const QString& Property)
{
    Rebind(FBinding.DataObject(), Property);
}

void IObjectControl::Rebind(QObject* Object, const QString& Property)
{
    FBinding.Bind(Object, Property);
    if (!FBinding.IsBound())
        return;
    Bound();
    RefreshFromObject();
}

void BindControls(QWidget& Window, QObject* Object)
{
    for (QWidget* Widget : Window.findChildren<QWidget*>())
        if (auto* Control = dynamic_cast<IObjectControl*>(Widget))
            if (!Control->Binding().DataObject() && !Control->Binding().DataProperty().isEmpty())
                Control->SetDataObject(Object);
}

void RefreshBoundControls(QWidget& Window)
{
    for (QWidget* Widget : Window.findChildren<QWidget*>())
        if (auto* Control = dynamic_cast<IObjectControl*>(Widget); Control && Control->Binding().IsBound())
            Control->RefreshFromObject();
}

QWidget* FindControlByDataProperty(const QWidget& Parent, const QString& Property)
{
    for (QObject* Child : Parent.children()) {
        auto* Widget = qobject_cast<QWidget*>(Child);
        if (!Widget)
            continue;
        if (auto* Control = dynamic_cast<IObjectControl*>(Widget))
            if (Control->Binding().DataProperty() == Property && !qobject_cast<QLabel*>(Widget))
                return Widget;
        if (QWidget* Found = FindControlByDataProperty(*Widget, Property))
            return Found;
    }
    return nullptr;
}

void FocusDataProperty(QWidget& Window, const QString& Property)
{
    QWidget* Control = FindControlByDataProperty(Window, Property);
    if (!Control)
        return;
    for (QWidget* Page = Control; Page != &Window; Page = Page->parentWidget())
        if (auto* Pages = qobject_cast<QTabWidget*>(
                Page->parentWidget() ? Page->parentWidget()->parentWidget() : nullptr))
            Pages->setCurrentWidget(Page);
    Control->setFocus();
}
