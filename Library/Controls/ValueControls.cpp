#include "Library/Controls/ValueControls.h"

#include "Library/Controls/DVEdit.h"
#include "Library/values/Variants.h"
#include "Platform/values/TypedText.h"

#include <QLocale>

void TDVText::Leaving()
{
    if (isModified())
        CheckStorable(text());
    TValueControl::Leaving();
}

TDVNumber::TDVNumber()
{
    setAlignment(Qt::AlignRight);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    ShowValue(0);
}

QString TDVNumber::NumberText() const
{
    QLocale Plain;
    Plain.setNumberOptions(QLocale::OmitGroupSeparator);
    return IsBlank() ? BlankText : Plain.toString(FNumber, 'f', DecimalPlaces);
}

void TDVNumber::ShowValue(const QVariant& Value)
{
    FNumber = VarAsFloatDef(Value, 0);
    setText(NumberText());
}

void TDVNumber::Leaving()
{
    if (!isModified() && text() == NumberText()) // the text may have fewer decimals than the number
        return;
    const QString Typed = text().trimmed();
    const bool Blank = Typed.isEmpty() || Typed.compare(BlankText, Qt::CaseInsensitive) == 0;
    const double Number = Blank ? BlankValue.toDouble() : CalcExpression(Typed);
    const bool Limited = MinValue != 0 || MaxValue != 0;
    if (!Blank && Limited)
        TNumberRange{MinValue, MaxValue}.Demand(Number);
    ShowValue(Number);
    TValueControl::Leaving();
}

QSize TDVNumber::sizeHint() const
{
    return QSize(fontMetrics().horizontalAdvance('0') * 12, QLineEdit::sizeHint().height());
}

TDVCheck::TDVCheck(const QString& Caption)
{
    setText(Caption);
}

void TDVCheck::ShowValue(const QVariant& Value)
{
    setChecked(VarAsIntDef(Value, 0) != 0);
}

void TDVCheck::nextCheckState()
{
    if (!IsReadOnly())
        TValueControl::nextCheckState();
}

TDVCombo::TDVCombo()
{
    setFocusPolicy(Qt::StrongFocus);
}

int TDVCombo::KeyValue() const
{
    return currentIndex() < 0 ? -1 : currentData().toInt();
}

QVariant TDVCombo::Value() const
{
    return IsKeyed() ? QVariant(KeyValue()) : QVariant(currentText());
}

void TDVCombo::ShowValue(const QVariant& Value)
{
    setCurrentIndex(IsKeyed() ? findData(VarAsIntDef(Value, 0))
                              : findText(Value.toString(), Qt::MatchFixedString));
}

void TDVStatic::SetValue(const QVariant& Value)
{
    FValue = Value;
    if (ValueType == stText)
        setText(Value.toString());
}

void SetControlTreeEnabled(QWidget& Control, bool Enabled)
{
    for (QObject* Child : Control.children())
        if (auto* Widget = qobject_cast<QWidget*>(Child); Widget && !Widget->isWindow())
            SetControlTreeEnabled(*Widget, Enabled);
    Control.setEnabled(Enabled);
}
