#include "Platform/forms/FieldAtHand.h"

#include <QDateTimeEdit>
#include <QLineEdit>

TFieldAtHand::TFieldAtHand(const QObject* Owner) : FPart(qobject_cast<const QWidget*>(Owner)), FField(Now())
{
    if (const auto* Edit = qobject_cast<QLineEdit*>(FField); Edit && Edit->isModified())
        FTyped = Edit->text().trimmed();
}

QWidget* TFieldAtHand::Now() const
{
    return FPart && FPart->isVisible() ? FPart->window()->focusWidget() : nullptr;
}

void TFieldAtHand::Return() const
{
    const bool WasTold = WindowsShown.Messages != FShown.Messages;
    if (!WasTold && WindowsShown.Others == FShown.Others)
        return;
    QWidget* Field = Now();
    auto* Edit = qobject_cast<QLineEdit*>(Field);
    const bool IsHalfTyped = Edit && Field == FField && !FTyped.isEmpty() && Edit->text().trimmed() == FTyped;
    if (Edit && (WasTold || !IsHalfTyped))
        Edit->selectAll();
    else if (auto* Date = qobject_cast<QDateTimeEdit*>(Field))
        Date->setSelectedSection(Date->sectionAt(0));
    else if (auto* Number = qobject_cast<QAbstractSpinBox*>(Field))
        Number->selectAll();
}
