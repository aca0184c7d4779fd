#include "Src/shared-ui/choosing/LookupField.h"

#include "Platform/values/Format.h"

#include <QCoreApplication>

TLookupField::TLookupField(const QString& Prompt) : FPrompt(Prompt)
{
    Lay({{edCode, acLookup, lblName}});
    setFocusProxy(edCode);
    edCode->setMaxLength(9);
    edCode->setFixedWidth(fontMetrics().horizontalAdvance('0') * 12);
    lblName->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 30);
    edCode->OnValueChanged = [this](const QVariant&, const QVariant& Typed) {
        const QString Code = Typed.toString().trimmed().toUpper();
        Show(Find(Code));
        if (!FRecord && !Code.isEmpty() && Code != NoCode)
            lblName->setText(Format("Кодът \"%s\" не е намерен.", {Code}));
    };
    Show({});
}

void TLookupField::Show(const TFound& Record)
{
    FRecord = Record;
    edCode->SetValue(!Record ? NoCode : Record->Code.isEmpty() ? QString::number(Record->No) : Record->Code);
    lblName->setText(Record ? Record->Name : FPrompt);
    lblName->setToolTip(lblName->text());
}

const TLookupField::TRecord& TLookupField::Demand(const QString& Refusal)
{
    if (FRecord)
        return *FRecord;
    edCode->setFocus(Qt::TabFocusReason);
    throw EError(Refusal);
}

void TLookupField::RefuseUnfound()
{
    const QString Told = lblName->text();
    if (FRecord || Told == FPrompt)
        return;
    Show({});
    edCode->setFocus(Qt::TabFocusReason);
    throw EError(Told);
}

void TLookupField::acLookupExecute()
{
    if (const TFound Picked = Pick(FRecord ? FRecord->No : -1)) {
        Show(Picked);
        // The window is not active again yet, so the edit would not learn that it is left, nor the next
        // control that it is entered: what is typed there replaces what it holds.
        QFocusEvent Leaving(QEvent::FocusOut, Qt::TabFocusReason),
            Entering(QEvent::FocusIn, Qt::TabFocusReason);
        QCoreApplication::sendEvent(edCode, &Leaving);
        focusNextChild();
        if (QWidget* Next = window()->focusWidget(); Next && !Next->hasFocus())
            QCoreApplication::sendEvent(Next, &Entering);
    }
}
