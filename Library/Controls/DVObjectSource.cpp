#include "Library/Controls/DVObjectSource.h"

#include "Library/Controls/ObjectBinding.h"

#include <limits>

void TDVObjectSource::SetDataObject(QObject* Object)
{
    if (FDataObject == Object)
        return;
    FDataObject = Object;
    if (!Object)
        return;
    const QScopedValueRollback Forcing(FForcing, true);
    RefreshControls();
}

void TDVObjectSource::RegisterControl(IDVObjectControl* Control)
{
    if (Control && !FControls.contains(Control))
        FControls += Control;
}

void TDVObjectSource::UnregisterControl(IDVObjectControl* Control)
{
    FControls.removeOne(Control);
}

QMetaProperty TDVObjectSource::Property(const IDVObjectControl& Control) const
{
    return PropertyForControl(*FDataObject, Control.GetObjectProperty(), Control.GetControlName());
}

bool TDVObjectSource::IsPropertyReadOnly(const IDVObjectControl& Control) const
{
    return !Property(Control).isWritable();
}

TDVEditDataType TDVObjectSource::GetValueKind(const IDVObjectControl& Control) const
{
    return EditTypeOf(Property(Control).metaType());
}

QVariant TDVObjectSource::ReadValue(const IDVObjectControl& Control) const
{
    return FDataObject ? Property(Control).read(FDataObject) : QVariant();
}

void TDVObjectSource::WriteValue(const IDVObjectControl& Control)
{
    const auto Refresh = qScopeGuard([this] { RefreshControls(); });
    if (Control.GetReadOnly())
        return;
    const QMetaProperty Meta = Property(Control);
    if (!Meta.isWritable())
        throw EError(QString("Control: %1 [Can't set read-only property %2!]")
                         .arg(Control.GetControlName(), Control.GetObjectProperty()));
    QVariant Value = Control.GetValue();
    // A number that the property can't hold becomes its empty value.
    if (GetValueKind(Control) == etInteger && !QVariant(Value).convert(Meta.metaType()))
        Value = {};
    WriteFromControl(FDataObject, Meta, Value, Control.GetControlName());
}

void TDVObjectSource::RefreshControls()
{
    for (IDVObjectControl* Control : QList(FControls))
        Control->Refresh(FForcing);
}

void TDVObjectNumber::FitTo(TDVEditDataType Kind)
{
    if (Kind == etInteger || Kind == etLargeInt)
        DecimalPlaces = 0;
    if (MinValue != 0 || MaxValue != 0)
        return;
    if (Kind == etInteger) {
        MinValue = std::numeric_limits<int>::min();
        MaxValue = std::numeric_limits<int>::max();
    } else {
        MinValue = -922337203685477.5807;
        MaxValue = 922337203685477.5807;
    }
}
