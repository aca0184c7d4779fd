#include "Library/Controls/DVEdit.h"

#include <QLocale>
#include <QScopedValueRollback>

void TNumberRange::Demand(double Number) const
{
    if (Number >= Min && Number <= Max)
        return;
    QLocale Plain;
    Plain.setNumberOptions(QLocale::OmitGroupSeparator);
    const QString From = Plain.toString(Min, 'g', 15), To = Plain.toString(Max, 'g', 15);
    throw EConvertError(std::isinf(Max) ? QString("Въведете число, не по-малко от %1.").arg(From)
                        : std::isinf(Min) ? QString("Въведете число, не по-голямо от %1.").arg(To)
                                          : QString("Въведете число от %1 до %2.").arg(From, To));
}

TDVCustomEdit::TDVCustomEdit(TDVEditDataType Type, const QString& Format)
    : EditDataType(Type), DisplayFormat(Format)
{
    if (Type == etFloat)
        setAlignment(Qt::AlignRight | Qt::AlignVCenter);
}

void TDVCustomEdit::SetValue(const QVariant& Value)
{
    const QString Before = text();
    const bool Untouched = FEnterText == Before, WasSelected = hasSelectedText() && selectedText() == Before;
    FValue = Value;
    setText(ValueToText(Value, EditDataType, DisplayFormat));
    if (Untouched)
        FEnterText = text();
    if (hasFocus() && (Untouched || WasSelected || text().trimmed() != Before.trimmed()))
        selectAll(); // what is typed next replaces the text, as on entering
    Changed();
}

void TDVCustomEdit::Leaving()
{
    const QString Typed = text();
    if (Typed == FEnterText && !(Required && Typed.trimmed().isEmpty()))
        return;
    const QVariant OldValue = FValue;
    const QVariant Value = OnConvert ? OnConvert(Typed) : TextToValue(Typed, EditDataType, FValue);
    if (Value.isNull() && Required)
        throw EError("Въведете стойност за полето!");
    if (!Value.isNull())
        Range.Demand(Value.toDouble());
    FValue = Value;
    try {
        ValueChanged(OldValue);
    } catch (...) {
        FValue = OldValue;
        if (text() != Typed) // who refused it has set another value, and the former one may be typed again
            FEnterText.reset();
        throw;
    }
    setText(ValueToText(FValue, EditDataType, DisplayFormat));
    FEnterText = text();
}

void TDVCustomEdit::ValueChanged(const QVariant& OldValue)
{
    if (OnValueChanged)
        OnValueChanged(OldValue, FValue);
}

void TDVCustomEdit::mouseReleaseEvent(QMouseEvent* Event)
{
    TEntryControl::mouseReleaseEvent(Event);
    if (!hasSelectedText())
        selectAll();
}

// Numbers and dates need little room; texts take what there is.
QSize TDVCustomEdit::sizeHint() const
{
    QSize Size = QLineEdit::sizeHint();
    const bool Short = EditDataType != etString && EditDataType != etVariant && EditDataType != etUnknown;
    Size.setWidth(fontMetrics().horizontalAdvance('0') * (Short ? 14 : 32));
    return Size;
}

TDVObjectEdit::TDVObjectEdit(const QString& Property, const QString& Format, TNumberRange Range)
    : TDVCustomEdit(etString, Format), IObjectControl(*this, Property)
{
    this->Range = Range;
}

void TDVObjectEdit::Bound()
{
    EditDataType = Binding().EditType();
    if (const int Length = Binding().TextLength(); Length > 0 && Length < maxLength())
        setMaxLength(Length);
    const bool IsNumber = EditDataType == etInteger || EditDataType == etLargeInt || EditDataType == etFloat;
    setAlignment((IsNumber ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter);
    setSizePolicy(EditDataType == etString ? QSizePolicy::Expanding : QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void TDVObjectEdit::RefreshFromObject()
{
    if (FUpdating)
        return;
    const QScopedValueRollback Updating(FUpdating, true);
    SetValue(Binding().Read());
}

void TDVObjectEdit::Changed()
{
    if (!FUpdating && Binding().IsBound())
        Binding().Write(Value());
}

// A refused value leaves the object as it was, and the typed text as it is.
void TDVObjectEdit::ValueChanged(const QVariant& OldValue)
{
    if (!Binding().IsBound())
        return TDVCustomEdit::ValueChanged(OldValue);
    const QScopedValueRollback Updating(FUpdating, true);
    const QVariant Kept = Binding().Read();
    Binding().Write(Value());
    try {
        TDVCustomEdit::ValueChanged(OldValue);
    } catch (...) {
        Binding().Write(Kept);
        throw;
    }
    SetValue(Binding().Read()); // the object may have fitted the value
}
