#include "Library/Controls/DVExpiryDateEdit.h"

#include "Platform/values/Errors.h"

TDVExpiryDateEdit::TDVExpiryDateEdit(TDayOfMonth Day) : DayOfMonth(Day)
{
    setInputMask("99.99; ");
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
}

QDate TDVExpiryDateEdit::ReadText() const
{
    const QString Typed = text();
    const int Point = Typed.indexOf('.');
    bool MonthRead = false, YearRead = false;
    const int Month = Typed.left(Point).trimmed().toInt(&MonthRead);
    int Year = Typed.mid(Point + 1).trimmed().toInt(&YearRead);
    if (!MonthRead || !YearRead || Month < 1 || Month > 12) {
        QApplication::beep();
        throw EError("Невалидна дата. Използвайте ESC за да откажете промените.");
    }
    Year += Year < 100 - FYearsInLastCentury ? 2000 : 1900;
    return Fitted(QDate(Year, Month, 1));
}

void TDVExpiryDateEdit::Leaving()
{
    const QVariant OldValue = FValue;
    const bool Empty = text().remove('.').trimmed().isEmpty();
    const QVariant Value = Empty ? QVariant() : QVariant(ReadText());
    if (Value == OldValue)
        return;
    FValue = Value;
    if (OnValueChanged)
        OnValueChanged(OldValue, FValue);
}

void TDVExpiryDateEdit::mouseReleaseEvent(QMouseEvent* Event)
{
    TEntryControl::mouseReleaseEvent(Event);
    if (FValue.isNull() && text().remove('.').trimmed().isEmpty())
        setCursorPosition(0);
}

// Esc takes the typed text back before it closes the window.
void TDVExpiryDateEdit::keyPressEvent(QKeyEvent* Event)
{
    const QString Before = text();
    if (Event->key() == Qt::Key_Escape) {
        SetValue(FValue);
        if (text() != Before)
            return Event->accept();
    }
    TEntryControl::keyPressEvent(Event);
}

QSize TDVExpiryDateEdit::sizeHint() const
{
    return QSize(fontMetrics().horizontalAdvance("00.0000"), QLineEdit::sizeHint().height());
}
