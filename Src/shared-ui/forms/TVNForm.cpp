#include "Src/shared-ui/forms/TVNForm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/FormMessage.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QScopedValueRollback>
#include <QTextDocument>

bool TTVNForm::event(QEvent* Event)
{
    if (Event->type() == DatabaseEventMessage)
        Guarded([this] { DatabaseChanged(); });
    return TForm::event(Event);
}

// Follows only signals that don't come when the program itself shows a value.
void TTVNForm::AskBeforeDropping()
{
    FAsksBeforeDropping = true;
    const auto Touch = [this] { FIsTouched = true; };
    for (const QLineEdit* Edit : findChildren<QLineEdit*>())
        connect(Edit, &QLineEdit::textEdited, this, Touch);
    for (const QDateTimeEdit* Date : findChildren<QDateTimeEdit*>())
        connect(Date, &QDateTimeEdit::dateTimeChanged, this, Touch);
    for (const QComboBox* Choice : findChildren<QComboBox*>())
        connect(Choice, &QComboBox::activated, this, Touch);
    for (const QAbstractButton* Button : findChildren<QAbstractButton*>())
        if (Button->isCheckable())
            connect(Button, &QAbstractButton::clicked, this, Touch);
}

void TTVNForm::CloseUnchanged()
{
    const QScopedValueRollback Asks(FAsksBeforeDropping, false);
    CloseWith(mrCancel);
}

bool TTVNForm::IsEntered() const
{
    return FIsTouched || std::ranges::any_of(findChildren<QPlainTextEdit*>(), [](const QPlainTextEdit* Memo) {
               return Memo->document()->isModified();
           });
}

bool TTVNForm::CloseQuery(int& Result)
{
    return Result == mrOk || !FAsksBeforeDropping || !IsEntered() ||
           ConfirmWithCare("Въведеното не е записано.\r\nЖелаете ли да затворите, без да го запишете?");
}
