#include "Library/Controls/DVExpiryDateEdit.h"

#include "Platform/values/Errors.h"

#include <QApplication>

TDVExpiryDateEdit::TDVExpiryDateEdit(TDayOfMonth Day) : DayOfMonth(Day)
{
    setInputMask("99.9999; ");
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setToolTip("мм.гг");
}

QDate TDVExpiryDateEdit::Fitted(QDate Date) const
{
    return QDate(Date.year(), Date.month(), DayOfMonth == domStartOfMonth ? 1 : Date.daysInMonth());
}

void TDVExpiryDateEdit::SetValue(const QVariant& Value)
{
    const QDate Date = Value.toDate();
    FValue = Date.isValid() ? QVariant(Fitted(Date)) : QVariant();
    setText(Date.isValid() ? Date.toString("MM.yy") : QString());
    if (hasFocus())
        selectAll(); // behind an empty mask there is no room for what is typed next
}

QDate TDVExpiryDateEdit::ReadText() const
{
    const QString Typed = text();
    const int Point = Typed.indexOf('.');
    bool MonthRead = false, YearRead = false;
    const int Month = Typed.left(Point).trimmed().toInt(&MonthRead);
    const QString TypedYear = Typed.mid(Point + 1).trimmed();
    int Year = TypedYear.toInt(&YearRead);
    // Of a whole date, "01.06.2027" or "1.6.2027", the mask has kept "01.0620" or "01.6202".
    const bool IsYear = YearRead && (TypedYear.size() == 2 || (Year >= 1900 && Year < 2100));
    if (!MonthRead || !IsYear || Month < 1 || Month > 12) {
        QApplication::beep();
        throw EError("Невалидна дата. Използвайте ESC за да откажете промените.");
    }
    if (TypedYear.size() < 4)
        Year += Year < 100 - FYearsInLastCentury ? 2000 : 1900;
    return Fitted(QDate(Year, Month, 1));
}

void TDVExpiryDateEdit::Leaving()
{
    const QVariant OldValue = FValue;
    const bool Empty = text().remove('.').trimmed().isEmpty();
    SetValue(Empty ? QVariant() : QVariant(ReadText()));
    if (FValue == OldValue)
        return;
    try {
        if (OnValueChanged)
            OnValueChanged(OldValue, FValue);
    } catch (...) {
        FValue = OldValue;
        throw;
    }
}

// Typing begins anew: over the old digits, "1.28" would make 12.28 of 12.27.
void TDVExpiryDateEdit::focusInEvent(QFocusEvent* Event)
{
    TEntryControl::focusInEvent(Event);
    const Qt::FocusReason Reason = Event->reason();
    if (!FValue.isNull() && Reason != Qt::MouseFocusReason && Reason != Qt::ActiveWindowFocusReason &&
        Reason != Qt::PopupFocusReason)
        selectAll();
}

// The mask knows only the point; "1/28" and "1,28" would become 12.8.
void TDVExpiryDateEdit::keyPressEvent(QKeyEvent* Event)
{
    if (Event->text().size() != 1 || !Event->text()[0].isPunct())
        return TEntryControl::keyPressEvent(Event);
    QKeyEvent Point(QEvent::KeyPress, Qt::Key_Period, Qt::NoModifier, ".");
    TEntryControl::keyPressEvent(&Point);
}

void TDVExpiryDateEdit::mouseReleaseEvent(QMouseEvent* Event)
{
    TEntryControl::mouseReleaseEvent(Event);
    if (FValue.isNull() && text().remove('.').trimmed().isEmpty())
        setCursorPosition(0);
}

bool TDVExpiryDateEdit::HasTypedText() const
{
    return text().remove('.').trimmed() != FValue.toDate().toString("MMyy");
}

// Esc takes the typed text back before it closes the window, also where it is an action's shortcut.
bool TDVExpiryDateEdit::event(QEvent* Event)
{
    const bool IsKey = Event->type() == QEvent::ShortcutOverride || Event->type() == QEvent::KeyPress;
    if (!IsKey || !static_cast<QKeyEvent*>(Event)->matches(QKeySequence::Cancel) || !HasTypedText())
        return TEntryControl::event(Event);
    if (Event->type() == QEvent::KeyPress) {
        SetValue(FValue);
        selectAll();
    }
    Event->accept();
    return true;
}

QSize TDVExpiryDateEdit::sizeHint() const
{
    return QSize(fontMetrics().horizontalAdvance("00.0000"), QLineEdit::sizeHint().height());
}
